import type { AppSide } from "../../app/platform/channels/Host";
import { TaskQueue } from "../../app/platform/channels/TaskQueue";
import { connectivity } from "../../app/platform/device/connectivity";
import type { AppGroup } from "../phone/AppGroup";
import { MediaEngine } from "./MediaEngine";
import { ScreenPicker } from "./ScreenPicker";
import type { Signalling } from "./Signalling";
import { sonariChannel } from "./sonariChannel";

const networkTypes = { none: 0, wifi: 1, mobile: 2 };

/** "portixsonari": the user's camera, microphone and screen, and the other members' media. */
export function createMedia(app: AppSide, signalling: Signalling, appGroup: AppGroup) {
  // Events are sent in separate tasks, so none arrives before the answer to the call that caused it.
  const events = new TaskQueue();
  const emit = (broadcastName: string, broadcastData: object) =>
    events.add(() => app.emit("portixsonari_event_channel", { broadcastName, broadcastData }));

  const engine = new MediaEngine(signalling, emit);
  const picker = new ScreenPicker(engine.screen, appGroup.values, () => void app.invoke("portixsonari", "onPressed"));
  appGroup.endCapture = () => engine.screen.stop();
  connectivity.onChange((now) => emit("onNetworkTypeChanged", { type: networkTypes[now] }));
  window.addEventListener("pagehide", () => {
    // Some browsers cache a page that the user leaves. When it is restored, its meeting is over, so it reloads.
    if (engine.isInRoom) window.addEventListener("pageshow", () => location.reload(), { once: true });
    engine.leave();
  });
  return {
    engine,
    channel: sonariChannel(engine, picker),
    views: { SonariRenderView: engine.videos.fillView, ReplayPickerViewType: picker.fillView },
  };
}
