import { beforeEach, expect, test } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { Portixlogger } from "./Portixlogger";

let host = recordingHost();

beforeEach(() => {
  host = recordingHost({ portixlogger: { info: null, logFiles: ["/logs/1.log", "/logs/2.log"] } });
  connectHost(host);
});

test("a line has its tag, and the extra value after a space", async () => {
  Portixlogger.info("Room", "joined");
  Portixlogger.info("Room", "joined", 5);
  Portixlogger.info("Room", "joined", "");
  await host.settle();
  expect(host.calls.map(({ method, args }) => [method, args])).toEqual([
    ["info", { tag: "Room", msg: "joined" }],
    ["info", { tag: "Room", msg: "joined 5" }],
    ["info", { tag: "Room", msg: "joined " }],
  ]);
});

test("a line that cannot be written is ignored", async () => {
  // The test runner fails on an unhandled rejection.
  Portixlogger.error("Room", "lost");
  await host.settle();
  expect(host.calls).toHaveLength(1);
});

test("the log files are full paths", async () => {
  expect(await Portixlogger.logFiles()).toEqual(["/logs/1.log", "/logs/2.log"]);
});
