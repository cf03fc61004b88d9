import type { AppSide } from "../../app/platform/channels/Host";
import { TaskQueue } from "../../app/platform/channels/TaskQueue";
import { connectivity } from "../../app/platform/device/connectivity";
import type { AppGroup } from "../phone/AppGroup";
import { MediaEngine } from "./MediaEngine";
import { ScreenPicker } from "./ScreenPicker";
import type { Signalling } from "./Signalling";
import { sonariChannel } from "./sonariChannel";

const networkTypes = { none: 0, wifi: 1, mobile: 2 };

/** "portixsonari": camera, microphone and screen, and what the others send of theirs. */
export function createMedia(app: AppSide, signalling: Signalling, appGroup: AppGroup) {
  // In tasks of their own: no event overtakes the answer to the call that caused it.
  const events = new TaskQueue();
  const emit = (broadcastName: string, broadcastData: object) =>
    events.add(() => app.emit("portixsonari_event_channel", { broadcastName, broadcastData }));

  const engine = new MediaEngine(signalling, emit);
  const picker = new ScreenPicker(engine.screen, appGroup.values, () => void app.invoke("portixsonari", "onPressed"));
  appGroup.endCapture = () => engine.screen.stop();
  connectivity.onChange((now) => emit("onNetworkTypeChanged", { type: networkTypes[now] }));
  window.addEventListener("pagehide", () => {
    // Some browsers keep a page that was left. When it comes back, its meeting is gone: it begins anew.
    if (engine.isInRoom) window.addEventListener("pageshow", () => location.reload(), { once: true });
    engine.leave();
  });
  return {
    engine,
    channel: sonariChannel(engine, picker),
    views: { SonariRenderView: engine.videos.fillView, ReplayPickerViewType: picker.fillView },
  };
}
