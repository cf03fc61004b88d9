/** Limits for sent video. */
export interface SendLimit {
  /** The longer side. */
  pixels: number;
  framesPerSecond: number;
  kbitPerSecond: number;
  /** How many times narrower each further size is, if the video is sent in several. By default twice. */
  shrink?: number;
}

const small: SendLimit = { pixels: 320, framesPerSecond: 15, kbitPerSecond: 150 };
const byMode: Record<number, SendLimit> = {
  2: { pixels: 640, framesPerSecond: 20, kbitPerSecond: 500 },
  3: { pixels: 1280, framesPerSecond: 24, kbitPerSecond: 1200 },
};

/** The more videos there are, the lower the limit that the app asks for. */
export function cameraLimit(mode: unknown): SendLimit {
  return byMode[Number(mode)] ?? small;
}

/**
 * With half the width, the first frame of a page full of text has 100 KB: too much for a line of 400 kbit/s, which would
 * lose it and request it again and again.
 */
export const screenLimit: SendLimit = { pixels: 1920, framesPerSecond: 10, kbitPerSecond: 2500, shrink: 4 };
export const firstScreenLimit: SendLimit = { ...screenLimit, pixels: 640 };

/**
 * The first frame of a page full of text has 200 KB, and Chromium sends it at 300 kbit/s unless the remote description
 * sets a higher start. It then finds the real bandwidth itself. If the start is only as high as the limit, some late
 * guests wait half a second longer.
 */
export function beginFast({ type, sdp = "" }: RTCSessionDescriptionInit): RTCSessionDescriptionInit {
  return { type, sdp: sdp.replace(/a=rtpmap:(\d+) VP8\/90000\r\n/g, "$&a=fmtp:$1 x-google-start-bitrate=4000\r\n") };
}

/**
 * With DTX an open microphone sends almost nothing in silence. Without it, thirty open microphones would fill a poor
 * line.
 */
export function spareSilence({ type, sdp = "" }: RTCSessionDescriptionInit): RTCSessionDescriptionInit {
  return { type, sdp: sdp.replace(/a=rtpmap:(\d+) opus\/48000\/2\r\n/g, "$&a=fmtp:$1 usedtx=1\r\n") };
}

const lastTrack = new WeakMap<RTCRtpSender, MediaStreamTrack | null>();

/** `sender.track` is the old track until the change is done, so the last requested track is stored here. */
export async function giveTrack(sender: RTCRtpSender, track: MediaStreamTrack | null): Promise<void> {
  if ((lastTrack.get(sender) ?? null) === track) return;
  lastTrack.set(sender, track);
  await sender.replaceTrack(track);
}

const lastLimit = new WeakMap<RTCRtpSender, Promise<void>>();

/** One limit after the other: `getParameters` returns the old values until a change is done. */
export function limitSender(sender: RTCRtpSender, track: MediaStreamTrack, limit: SendLimit): Promise<void> {
  const setNow = () => setLimit(sender, track, limit);
  const set = lastLimit.get(sender)?.then(setNow, setNow) ?? setNow();
  lastLimit.set(sender, set);
  return set;
}

/**
 * `track` is passed in because the sender gets it a moment later. If the video is sent in several sizes, their bit rates
 * follow their areas.
 */
async function setLimit(sender: RTCRtpSender, track: MediaStreamTrack, limit: SendLimit): Promise<void> {
  const { width = 0, height = 0 } = track.getSettings();
  const { shrink = 2 } = limit;
  const parameters = sender.getParameters();
  const wanted = parameters.encodings.map((_, size) => ({
    maxBitrate: (limit.kbitPerSecond * 1000) / shrink ** (2 * size),
    maxFramerate: limit.framesPerSecond,
    scaleResolutionDownBy: Math.max(1, Math.max(width, height) / limit.pixels) * shrink ** size,
  }));
  const isSet = (encoding: RTCRtpEncodingParameters, size: number) =>
    Object.entries(wanted[size] ?? {}).every(([name, value]) => encoding[name as keyof typeof encoding] === value);
  // Each `setParameters` restarts the encoder.
  if (parameters.encodings.every(isSet)) return;
  parameters.encodings.forEach((encoding, size) => {
    Object.assign(encoding, wanted[size]);
  });
  await sender.setParameters(parameters);
}

/** A connection may be closed while its sender is still busy. */
export function ignoreClosed(error: unknown): void {
  if (!(error instanceof DOMException && error.name === "InvalidStateError")) console.error(error);
}
