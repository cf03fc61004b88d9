import { deepLinkChannel, webViewType } from "../app/platform/channels/channelNames";
import { type AppSide, type Host, MissingMethodError } from "../app/platform/channels/Host";
import { connectivity } from "../app/platform/device/connectivity";
import { onLifeCycle } from "../app/platform/lifeCycle";
import { copyValue, isValueMap } from "../protocol/values";
import type { ChannelSide, ViewFiller } from "./ChannelSide";
import { accountChannel } from "./link/accountChannel";
import { mediaTicket } from "./link/mediaTicket";
import { Presence } from "./link/Presence";
import { ServiceLink } from "./link/ServiceLink";
import { chatChannel, requestChannel } from "./link/serviceChannels";
import { createMedia } from "./media/createMedia";
import { webViews } from "./pages/webViews";
import { AppGroup } from "./phone/AppGroup";
import { deepLinks } from "./phone/deepLinks";
import { analytics, crashReporter, deviceModel, pictureStore } from "./phone/deviceChannels";
import { Logger } from "./phone/Logger";
import { localPlugin } from "./phone/localPlugin";
import { shareSheet } from "./phone/shareSheet";

function createSides(app: AppSide) {
  const presence = new Presence(app);
  const link = linkToService(presence);
  const logger = new Logger();
  const appGroup = new AppGroup();
  const signalling = {
    call: (method: string, args: object) => link.call("media", method, copyValue(args)),
    ticket: () => mediaTicket(link, presence),
  };
  const media = createMedia(app, signalling, appGroup);
  presence.media = media.engine;
  const channels: Record<string, ChannelSide> = {
    portix_service: requestChannel(link, presence),
    portix_chatto: chatChannel(link, presence),
    portix_acctra: accountChannel(link, presence),
    portixsonari: media.channel,
    kv_local_plugin: localPlugin(appGroup),
    portixlogger: logger.side,
    portixdevicemodel: deviceModel,
    portixblobix: pictureStore,
    portix_share: shareSheet,
    portixtallyo: analytics,
    portix_crash: crashReporter(logger),
    [deepLinkChannel]: deepLinks(app),
  };
  const views: Record<string, ViewFiller> = {
    ...media.views,
    [webViewType]: webViews(app, channels),
  };
  return { channels, views };
}

function linkToService(presence: Presence): ServiceLink {
  const link = new ServiceLink(`${location.origin.replace(/^http/, "ws")}/ws`, presence);
  connectivity.onChange(() => link.look());
  onLifeCycle((state) => {
    if (state === "resumed") link.look();
  });
  return link;
}

/** The browser's side of the app's channels. */
export function createHost(): Host {
  let sides: ReturnType<typeof createSides>;
  return {
    connected(app) {
      sides = createSides(app);
    },
    invoke(channel, method, args) {
      const side = sides.channels[channel];
      if (!side || !Object.hasOwn(side, method)) throw new MissingMethodError(channel, method);
      return side[method]?.(isValueMap(args) ? args : { value: args }) ?? null;
    },
    fillView(view) {
      const fill = sides.views[view.type];
      if (fill) return fill(view);
      console.error(`There is no view "${view.type}"`);
      return () => {};
    },
  };
}
