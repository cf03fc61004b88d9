export type DeviceKind = "camera" | "microphone";

/** How the page opens its devices, whoever is first. Noise is reduced by the app's own means. */
const wantedSound = { echoCancellation: true, autoGainControl: true, noiseSuppression: false, channelCount: 1 };
const wantedPicture = { facingMode: "user", width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 24 } };

const unusedFor = 10_000;
const opened = new Map<DeviceKind, { track: MediaStreamTrack; taken: boolean }>();
const listeners: ((kind: DeviceKind, track: MediaStreamTrack) => void)[] = [];
let closing: ReturnType<typeof setTimeout> | undefined;

/**
 * The one owner of camera and microphone. A question for permission opens them; whoever needs one then takes it over,
 * because phones ask again for each opening, and some silence a track when its device is opened twice.
 */
export const devices = {
  /** Opens what is not open yet, with a single question. Rejects as the browser does. */
  async open(kinds: readonly DeviceKind[]): Promise<void> {
    const missing = kinds.filter((kind) => !devices.isOpen(kind));
    if (missing.length > 0) {
      const stream = await navigator.mediaDevices.getUserMedia({
        audio: missing.includes("microphone") && wantedSound,
        video: missing.includes("camera") && wantedPicture,
      });
      for (const track of stream.getTracks()) {
        const kind = track.kind === "audio" ? "microphone" : "camera";
        // Two questions at once may both be answered.
        stopUnused(kind);
        opened.set(kind, { track, taken: false });
        for (const heard of listeners) heard(kind, track);
      }
    }
    clearTimeout(closing);
    closing = setTimeout(() => devices.closeUnused(), unusedFor);
  },

  /** The open track, from now on in the hands of the caller, who also stops it. */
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

  /** Closes what nobody has taken. */
  closeUnused(kinds: Iterable<DeviceKind> = opened.keys()): void {
    for (const kind of kinds) stopUnused(kind);
  },

  isOpen(kind: DeviceKind): boolean {
    return opened.get(kind)?.track.readyState === "live";
  },
};

function stopUnused(kind: DeviceKind): void {
  const device = opened.get(kind);
  if (device && !device.taken) device.track.stop();
}
