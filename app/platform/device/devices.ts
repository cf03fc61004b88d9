export type DeviceKind = "camera" | "microphone";

/** The settings for every opening of a device. The app reduces noise itself. */
const wantedSound = { echoCancellation: true, autoGainControl: true, noiseSuppression: false, channelCount: 1 };
const wantedPicture = { facingMode: "user", width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 24 } };

const unusedFor = 10_000;
const opened = new Map<DeviceKind, { track: MediaStreamTrack; taken: boolean }>();
/** The name of the browser's error, if the last opening of a device has failed. */
const lastError = new Map<DeviceKind, string>();
const listeners: ((kind: DeviceKind, track: MediaStreamTrack) => void)[] = [];
let closing: ReturnType<typeof setTimeout> | undefined;

/**
 * The only owner of camera and microphone. A request for permission opens them, and the code that needs one takes it
 * over later: phones ask again at each opening, and some mute a track when its device is opened twice.
 */
export const devices = {
  /** Opens the devices that are not open yet, with a single permission question. Rejects with the browser's error. */
  async open(kinds: readonly DeviceKind[]): Promise<void> {
    const missing = kinds.filter((kind) => !devices.isOpen(kind));
    if (missing.length > 0) {
      const wanted = {
        audio: missing.includes("microphone") && wantedSound,
        video: missing.includes("camera") && wantedPicture,
      };
      const stream = await navigator.mediaDevices.getUserMedia(wanted).catch((error) => {
        for (const kind of missing) lastError.set(kind, error.name);
        throw error;
      });
      for (const track of stream.getTracks()) {
        const kind = track.kind === "audio" ? "microphone" : "camera";
        lastError.delete(kind);
        // A second call at the same time may have opened it, too.
        stopUnused(kind);
        opened.set(kind, { track, taken: false });
        for (const heard of listeners) heard(kind, track);
      }
    }
    clearTimeout(closing);
    closing = setTimeout(() => devices.closeUnused(), unusedFor);
  },

  /** The open track. The caller now owns it and must stop it. */
  take(kind: DeviceKind): MediaStreamTrack | undefined {
    const device = opened.get(kind);
    if (!device || device.taken || !devices.isOpen(kind)) return undefined;
    device.taken = true;
    return device.track;
  },

  onOpen(heard: (kind: DeviceKind, track: MediaStreamTrack) => void): void {
    listeners.push(heard);
  },

  /** Which camera the next opening takes, if there are several. */
  chooseCamera(facingMode: "user" | "environment"): void {
    wantedPicture.facingMode = facingMode;
    stopUnused("camera");
  },

  /** Closes the devices that a permission request has opened and no code has taken over. */
  closeUnused(kinds: Iterable<DeviceKind> = opened.keys()): void {
    for (const kind of kinds) stopUnused(kind);
  },

  /** After an opening that failed. If the device is busy, another program mostly uses it. */
  whyClosed(kind: DeviceKind): "busy" | "missing" | "refused" {
    const error = lastError.get(kind) ?? "";
    if (["NotReadableError", "AbortError"].includes(error)) return "busy";
    return error === "NotFoundError" ? "missing" : "refused";
  },

  isOpen(kind: DeviceKind): boolean {
    return opened.get(kind)?.track.readyState === "live";
  },
};

function stopUnused(kind: DeviceKind): void {
  const device = opened.get(kind);
  if (device && !device.taken) device.track.stop();
}
