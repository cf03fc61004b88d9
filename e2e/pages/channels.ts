import { connectHost, eventChannel, methodChannel, openView } from "../../app/platform/channels/channels";
import { createHost } from "../../host/createHost";

/** The app's channels with the real host, and no app: tests call them directly. */
const channels = { methodChannel, eventChannel, openView };

declare global {
  interface Window {
    channels: typeof channels;
  }
}

connectHost(createHost());
window.channels = channels;
