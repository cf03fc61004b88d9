import { beforeEach, expect, test, vi } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { VideoRenderMode } from "./choices";
import { PortixSonari } from "./PortixSonari";
import {
  RtcNetworkQuality,
  RtcSdkAuthResult,
  RtcUserOfflineReason,
  type SonariEventHandler,
} from "./SonariEventHandler";

const events = "portixsonari_event_channel";
let host = recordingHost();
let stopHearing = () => {};

const logLines = () => host.calls.filter(({ channel }) => channel === "portixlogger");

function hear(handler: SonariEventHandler): void {
  PortixSonari.addEventHandler(handler);
  stopHearing = () => PortixSonari.removeEventHandler(handler);
}

beforeEach(async () => {
  stopHearing();
  host = recordingHost({
    portixsonari: { createEngine: 0, joinRoom: 4, setRemoteVideoCanvas: 0 },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
  await PortixSonari.createEngine({ appId: "1234567890", area: 7 });
});

test("joinRoom answers the engine's code, and the log never shows the token", async () => {
  expect(await PortixSonari.joinRoom({ token: "secret", roomName: "42", uid: "7" })).toBe(4);
  expect(host.calls).toContainEqual({
    channel: "portixsonari",
    method: "joinRoom",
    args: { token: "secret", roomName: "42", uid: "7" },
  });
  expect(logLines().map(({ args }) => args)).toEqual([
    { tag: "PortixSonariVund", msg: "createEngine appid : 1234567890, area: 7, is64bitUid: true" },
    { tag: "PortixSonariVund", msg: "joinRoom , roomName: 42, uid:7" },
  ]);
});

test("the log shows an option by its name", async () => {
  await PortixSonari.setRemoteVideoCanvas({
    uid: "7",
    viewId: 3,
    renderMode: VideoRenderMode.ASPECT_FIT,
    seatIndex: 1,
  });
  expect(logLines().at(-1)?.args).toMatchObject({
    msg: "setRemoteVideoCanvas uid: 7, viewId: 3, videoRenderMode: VideoRenderMode.ASPECT_FIT, seatIndex: 1",
  });
});

test.each<[keyof SonariEventHandler, object, unknown[]]>([
  ["onSdkAuthResult", { result: 10008 }, [RtcSdkAuthResult.ERR_BAND]],
  ["onSdkAuthResult", { result: 20000 }, [undefined]],
  ["onUserOffline", { uid: "7", reason: 2 }, ["7", undefined]],
  ["onUserOffline", { uid: "7", reason: 3 }, ["7", RtcUserOfflineReason.BECOME_AUDIENCE]],
  ["onRemoteVideoPlay", { uid: "7", width: 640, height: 360 }, ["7", { width: 640, height: 360 }]],
  [
    "onNetworkQuality",
    { uid: "7", txQuality: 0, rxQuality: 9 },
    ["7", { txQuality: RtcNetworkQuality.UNKNOWN, rxQuality: RtcNetworkQuality.UNKNOWN }],
  ],
  [
    "onPlayVolumeIndication",
    { speakers: [{ uid: "7", volume: 50, pts: 9 }, 5], totalVolume: 50 },
    [[{ uid: "7", volume: 50, pts: 9 }], 50],
  ],
])("%s passes on %j", async (name, broadcastData, heard) => {
  const handler = { [name]: vi.fn() };
  hear(handler);
  host.emit(events, { broadcastName: name, broadcastData });
  await host.settle();
  expect(handler[name]).toHaveBeenCalledExactlyOnceWith(...heard);
});

test("an unreadable event is dropped with one line in the log, and the next one arrives", async () => {
  const handler = { onUserJoined: vi.fn() };
  hear(handler);
  host.calls.length = 0;
  host.emit(events, "onUserJoined");
  host.emit(events, { broadcastName: "onUserJoined", broadcastData: { uid: 7 } });
  host.emit(events, { broadcastName: "onUserJoined" });
  host.emit(events, { broadcastName: "toString", broadcastData: {} });
  host.emit(events, { broadcastName: "onUserJoined", broadcastData: { uid: "7" } });
  await host.settle();
  expect(handler.onUserJoined).toHaveBeenCalledExactlyOnceWith("7");
  expect(logLines()).toHaveLength(3);
});
