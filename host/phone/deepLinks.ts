import { deepLinkEvents } from "../../app/platform/channels/channelNames";
import type { AppSide } from "../../app/platform/channels/Host";
import { devices } from "../../app/platform/device/devices";
import { isTouchDevice } from "../../app/platform/frame/fullScreen";
import { TabText } from "../../app/platform/storage/TabText";
import { readLink } from "../../protocol/meetingLink";
import type { ChannelSide } from "../ChannelSide";
import { marketChannel } from "./marketChannel";

/** What stays in the address bar: it chooses the profile and the settings of this tab. */
const staying = /^(profile$|host\.)/;

/** A track may fall silent for a moment for other reasons. */
const silentInCall = 1_000;

/** The deep-link channel: the link that opened the page, and what the phone must know of a meeting. */
export function deepLinks(app: AppSide): ChannelSide {
  if (isTouchDevice()) onPhoneCall(() => app.emit(deepLinkEvents, "phoneCallComing"));
  // Whoever has left has been asked. The browser may bring the page back, which then loads anew.
  window.addEventListener("pagehide", () => window.removeEventListener("beforeunload", askFirst));
  const initialLink = new TabText("initialLink");
  initialLink.text = takeLink() || initialLink.text;
  return {
    /** Given once: a second answer would open an old meeting at the next sign-in. */
    initialLink() {
      const { text } = initialLink;
      initialLink.text = "";
      return text || null;
    },
    getChannel: marketChannel,
    kickoffForegroundService({ isKickoff }) {
      if (isKickoff === "true") window.addEventListener("beforeunload", askFirst);
      else window.removeEventListener("beforeunload", askFirst);
      return "";
    },
    /** Nothing here speaks to the user. */
    initLocale: () => true,
    trackEventAppsFlyer: () => true,
  };
}

/** A phone takes the microphone away for its own calls. */
function onPhoneCall(heard: () => void): void {
  devices.onOpen((kind, track) => {
    if (kind !== "microphone") return;
    track.addEventListener("mute", () => {
      setTimeout(() => {
        if (track.muted && track.readyState === "live") heard();
      }, silentInCall);
    });
  });
}

/** Empty when the page was opened without a link. */
function takeLink(): string {
  const { href, search, pathname } = location;
  const query = new URLSearchParams(search);
  const link = readLink(search);
  const isLink = link.has("meetingid") || link.has("shareid");
  // Also for those who never ask: the first visit counts.
  void marketChannel();
  for (const name of [...query.keys()]) if (!staying.test(name)) query.delete(name);
  history.replaceState(history.state, "", query.size > 0 ? `${pathname}?${query}` : pathname);
  return isLink ? href : "";
}

function askFirst(event: BeforeUnloadEvent): void {
  event.preventDefault();
}
