import { connectHost } from "../app/platform/channels/channels";
import { standInFrame } from "../app/platform/frame/standInFrame";
import { startApp } from "../app/shell/startApp";
import { createHost } from "../host/createHost";
import { leaveWrongAddress } from "./leaveWrongAddress";

const root = document.getElementById("app") as HTMLElement;

function start(): void {
  if (leaveWrongAddress()) return;
  standInFrame(root);
  connectHost(createHost());
  startApp(root);
}

// A page that the browser loads ahead has only a copy of the tab's storage: what it deletes there comes back.
if ("prerendering" in document && document.prerendering)
  document.addEventListener("prerenderingchange", start, { once: true });
else start();
