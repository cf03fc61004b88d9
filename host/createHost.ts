import { type AppSide, type Host, MissingMethodError } from "../app/platform/channels/Host";
import { isValueMap } from "../protocol/values";
import type { ChannelSide, ViewFiller } from "./ChannelSide";
import { ServiceLink } from "./ServiceLink";

/** The channels that the service answers. */
const serviceChannels = new Set(["portix_service", "portix_chatto", "portix_acctra"]);

/** What the host answers itself: each channel and each kind of view in a line of its own. */
function createSides(_app: AppSide, _link: ServiceLink) {
  const channels: Record<string, ChannelSide> = {};
  const views: Record<string, ViewFiller> = {};
  return { channels, views };
}

/** What stands behind the app's channels in a browser. */
export function createHost(): Host {
  let link: ServiceLink;
  let sides: ReturnType<typeof createSides>;
  return {
    connected(app) {
      const address = `${location.protocol === "https:" ? "wss" : "ws"}://${location.host}/ws`;
      link = new ServiceLink(address, ({ ch, d }) => app.emit(ch, d));
      sides = createSides(app, link);
    },
    invoke(channel, method, args) {
      if (serviceChannels.has(channel)) return link.call(channel, method, args);
      const answer = sides.channels[channel]?.[method];
      if (!answer) throw new MissingMethodError(channel, method);
      return answer(isValueMap(args) ? args : {});
    },
    fillView(view) {
      const fill = sides.views[view.type];
      if (fill) return fill(view);
      console.error(`There is no view "${view.type}"`);
      return () => {};
    },
  };
}
