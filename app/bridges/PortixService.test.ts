import { beforeEach, expect, test } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { PortixService } from "./PortixService";

let host = recordingHost();

beforeEach(() => {
  host = recordingHost({
    portix_service: { initServiceWithParameters: 1, subscribeBroadcastWithParameters: { reqId: 3, mResCode: 0 } },
    portixlogger: { error: null },
  });
  connectHost(host);
});

test("only the number 1 says that the SDK has started", async () => {
  const facts = { appId: 1234567890, compAppid: "Kestova", version: "1.0.0" };
  expect(await PortixService.initService(facts)).toBe(true);
  connectHost(recordingHost({ portix_service: { initServiceWithParameters: "1" } }));
  expect(await PortixService.initService(facts)).toBe(false);
});

test("a group is subscribed by its type and id", async () => {
  await PortixService.subscribeBroadcast([{ mGrpType: "2147483717", mGrpId: "6" }]);
  expect(host.calls[0]?.args).toEqual({ mUserGrps: [{ mGrpType: 2147483717, mGrpId: 6 }] });
});

test("pushes reach the last listener until it stops", async () => {
  const heard: string[] = [];
  const push = (name: string) =>
    host.emit("portix_service_event", {
      broadcastName: "portix_service_broad_pushdata",
      broadcastData: { uid: 7, function: name, data: Uint8Array.of(1) },
    });
  PortixService.startReceivingBroadcasts((push) => heard.push(`old ${push.function}`));
  PortixService.startReceivingBroadcasts((push) => heard.push(`new ${push.function} ${push.data.length}`));
  push("VmtgMtgmgrMeetingLock");
  host.emit("portix_service_event", "nonsense");
  host.emit("portix_service_event", { broadcastName: "portix_service_broad_pushdata", broadcastData: {} });
  push("VmtgMtgmgrMeetingEnd");
  await host.settle();
  PortixService.stopReceivingBroadcasts();
  push("VmtgMtgmgrLayout");
  await host.settle();
  expect(heard).toEqual(["new VmtgMtgmgrMeetingLock 1", "new VmtgMtgmgrMeetingEnd 1"]);
});
