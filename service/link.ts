import { type Methods, nameOf } from "./calls/Method";
import { resume } from "./chat/resume";
import { languageOf } from "./rooms/Connection";

/** Calls from the host layer to the service. The app does not know them. */
export const link: Methods = {
  /** The first call of every connection. */
  hello({ device, page, lcid }, { connection, service }) {
    connection.device = nameOf(device);
    connection.page = nameOf(page);
    connection.language = languageOf(lcid);
    return { epoch: service.epoch };
  },

  /** Pages cannot see the pings of the WebSocket itself. */
  ping: () => null,

  resume,
};
