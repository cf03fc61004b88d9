import { deepLinkEvents } from "../../app/platform/channels/channelNames";
import type { AppSide } from "../../app/platform/channels/Host";
import { devices } from "../../app/platform/device/devices";
import { isTouchDevice } from "../../app/platform/frame/fullScreen";
import { TabText } from "../../app/platform/storage/TabText";
import { readLink } from "../../protocol/meetingLink";
import type { ChannelSide } from "../ChannelSide";
import { marketChannel } from "./marketChannel";

/** Parameters that stay in the address bar: they set the profile and the settings of this tab. */
const staying = /^(profile$|host\.)/;

/** In milliseconds. A track may be muted for a moment for other reasons. */
const silentInCall = 1_000;

/** The deep-link channel: the link that opened the page, and what the phone needs to know about a meeting. */
export function deepLinks(app: AppSide): ChannelSide {
  if (isTouchDevice()) onPhoneCall(() => app.emit(deepLinkEvents, "phoneCallComing"));
  // A user who leaves has already been asked. The browser may restore the page, which then reloads.
  window.addEventListener("pagehide", () => window.removeEventListener("beforeunload", askFirst));
  const initialLink = new TabText("initialLink");
  initialLink.text = takeLink() || initialLink.text;
  return {
    /** Returned only once: a second time would open an old meeting at the next sign-in. */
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
    /** The host has no texts of its own to translate. */
    initLocale: () => true,
    trackEventAppsFlyer: () => true,
  };
}

/** A phone mutes the page's microphone during calls. */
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
  // Stores the channel now, because the first visit counts.
  void marketChannel();
  for (const name of [...query.keys()]) if (!staying.test(name)) query.delete(name);
  history.replaceState(history.state, "", query.size > 0 ? `${pathname}?${query}` : pathname);
  return isLink ? href : "";
}

function askFirst(event: BeforeUnloadEvent): void {
  event.preventDefault();
}
