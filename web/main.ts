import { connectHost } from "../app/platform/channels/channels";
import { startApp } from "../app/shell/startApp";
import { createHost } from "../host/createHost";

connectHost(createHost());
startApp(document.getElementById("app") as HTMLElement);
