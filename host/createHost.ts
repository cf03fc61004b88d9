import { type AppSide, type Host, MissingMethodError } from "../app/platform/channels/Host";
import { ServiceLink } from "./ServiceLink";

/** The channels that the service answers. */
const serviceChannels = new Set(["portix_service", "portix_chatto", "portix_acctra"]);

/** What stands behind the app's channels in a browser. */
export function createHost(): Host {
  let app: AppSide | undefined;
  const address = `${location.protocol === "https:" ? "wss" : "ws"}://${location.host}/ws`;
  const link = new ServiceLink(address, ({ ch, d }) => app?.emit(ch, d));
  return {
    connected(side) {
      app = side;
    },
    invoke(channel, method, args) {
      if (!serviceChannels.has(channel)) throw new MissingMethodError(channel, method);
      return link.call(channel, method, args);
    },
    fillView({ type }) {
      console.error(`There is no view "${type}"`);
      return () => {};
    },
  };
}
