import { connectHost } from "../app/platform/channels/channels";
import { standInFrame } from "../app/platform/frame/standInFrame";
import { startApp } from "../app/shell/startApp";
import { createHost } from "../host/createHost";

const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
connectHost(createHost());
startApp(root);
