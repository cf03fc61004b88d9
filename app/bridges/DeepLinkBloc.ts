import { maskedLink } from "../../protocol/maskedText";
import type { Value } from "../../protocol/values";
import { deepLinkChannel, deepLinkEvents } from "../platform/channels/channelNames";
import { eventChannel } from "../platform/channels/channels";
import { androidFacts } from "../platform/device/deviceFacts";
import { isAndroid } from "../platform/device/platformKind";
import { Portixlogger } from "./Portixlogger";
import { bridge } from "./wire/bridge";
import { map, text } from "./wire/kinds";
import { Listeners } from "./wire/Listeners";
import { asFlag, asText, noAnswer, noneIfFailed } from "./wire/readers";

interface DeepLinkListener {
  /** The user opened a link with the app. */
  onLink?(link: string): void;
  /** The phone rings. */
  onPhoneCall?(): void;
}

const tag = "DeepLinkBloc";
const listeners = new Listeners<DeepLinkListener>();
/** Android has foreground services from this level on. */
const firstLevelWithService = 28;

const { kickoffForegroundService, ...operations } = bridge(
  { channel: deepLinkChannel, tag },
  {
    /** The link that opened the app. Only the first call gets it. */
    startUri: { method: "initialLink", reply: noneIfFailed(asText) },
    /** Where the app was installed from. */
    getChannel: { reply: noneIfFailed(asText) },
    kickoffForegroundService: { args: { isKickoff: (on: boolean) => String(on) }, reply: noneIfFailed(asText) },
    initLocale: { args: { languageCode: text }, reply: asFlag, log: "initLocale: '{languageCode}' " },
    /** Reports an event to the install attribution. */
    trackEvent: {
      method: "trackEventAppsFlyer",
      args: { eventName: text, eventValues: map },
      reply: noAnswer,
      log: "trackEventAppsFlyer: '{eventName}' ",
    },
  },
);

/** Links and phone calls that reach the app from outside, and what the app reports to the phone. */
export const DeepLinkBloc = {
  ...operations,

  /** Keeps a meeting alive while the app is in the background. */
  async kickoffForegroundService(isKickoff: boolean): Promise<void> {
    if (!isAndroid() || (await androidFacts()).sdkLevel < firstLevelWithService) return;
    await kickoffForegroundService({ isKickoff });
  },

  /** The returned function removes the listener. */
  addListener(listener: DeepLinkListener): () => void {
    listeners.add(listener);
    // Replaces the earlier subscription, so each event arrives once, however many listeners there are.
    eventChannel(deepLinkEvents).listen(null, onEvent);
    return () => listeners.remove(listener);
  },
};

function onEvent(event: Value): void {
  if (event === "") return;
  if (typeof event !== "string") {
    Portixlogger.error(tag, "Dropped an event that is no text");
    return;
  }
  Portixlogger.info(tag, " addListener", maskedLink(event));
  if (event === "phoneCallComing") listeners.tell("onPhoneCall");
  else listeners.tell("onLink", event);
}
