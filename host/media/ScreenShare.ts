import { cannotCapture } from "../../app/platform/device/canCaptureScreen";
import type { MediaRoom } from "./MediaRoom";
import type { Emit } from "./RemoteStream";
import { screenLimit } from "./sendLimits";

const { pixels, framesPerSecond } = screenLimit;
const wanted = { width: { max: pixels }, height: { max: pixels }, frameRate: { max: framesPerSecond } };
/**
 * Browsers send a still page only once a second. After a gap of one second the media server asks for a key frame, so all
 * members would receive the whole page again and again. `getDisplayMedia` refuses a minimum.
 */
const steady = { ...wanted, frameRate: { min: 2, max: framesPerSecond } };

/** The user's screen, sent as a second stream under its own uid. */
export class ScreenShare {
  private track: MediaStreamTrack | undefined;
  private uid: string | undefined;
  /** Changes at each stop, to cancel a choice or a join that is still pending. */
  private attempt = Symbol();

  constructor(
    private readonly room: () => MediaRoom | undefined,
    private readonly emit: Emit,
  ) {}

  /**
   * Lets the user choose what to show. Returns 0 if he did, `cannotCapture` if he could not, and -1 if he did not want
   * to or the app has stopped the share meanwhile.
   */
  async choose(): Promise<number> {
    this.stop();
    const { attempt } = this;
    let refusal = -1;
    const stream = await navigator.mediaDevices.getDisplayMedia({ video: wanted }).catch((error) => {
      if (isByUser(error)) return;
      console.error("The screen cannot be captured:", error);
      refusal = cannotCapture;
    });
    const [track] = stream?.getVideoTracks() ?? [];
    if (!track || attempt !== this.attempt) {
      track?.stop();
      return refusal;
    }
    track.contentHint = "text";
    track
      .applyConstraints(steady)
      .catch((error) => console.error("The browser may send a still page too rarely:", error));
    track.onended = () => this.fail();
    this.track = track;
    return 0;
  }

  /** Sends the chosen screen. The app gets the result as an event, unless it has stopped the share itself. */
  async publish(uid: string, token: string): Promise<boolean> {
    const { attempt, track } = this;
    const room = this.room();
    this.uid = uid;
    const code = track && (await room?.join(uid, token, () => ({ audio: null, video: track, limit: screenLimit })));
    if (attempt !== this.attempt) return false;
    if (!track || code !== 0) return this.fail();
    const { width = 0, height = 0 } = track.getSettings();
    room?.stream(uid)?.publish({ audio: false, video: true, width, height });
    this.emit("onRecordScreen", { success: true });
    return true;
  }

  /** The share failed to start, or the user ended it in the browser's own bar. */
  fail(): false {
    this.stop();
    this.emit("onRecordScreen", { success: false });
    return false;
  }

  stop(): void {
    this.attempt = Symbol();
    this.track?.stop();
    if (this.uid !== undefined) this.room()?.leave(this.uid);
    this.track = undefined;
    this.uid = undefined;
  }
}

/**
 * Whether the user has closed the browser's dialog. Chromium reports a refusal by the system under the same name: only the
 * message tells them apart.
 */
const isByUser = ({ name, message }: DOMException) => name === "NotAllowedError" && !message.endsWith("by system");
