import { connectHost } from "../app/platform/channels/channels";
import { standInFrame } from "../app/platform/frame/standInFrame";
import { startApp } from "../app/shell/startApp";
import { createHost } from "../host/createHost";
import { leaveWrongAddress } from "./leaveWrongAddress";

const root = document.getElementById("app") as HTMLElement;
if (!leaveWrongAddress()) {
  standInFrame(root);
  connectHost(createHost());
  startApp(root);
}
