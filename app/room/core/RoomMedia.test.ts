import { beforeEach, expect, test } from "vitest";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import { signedIn } from "../../core/signedIn";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { RoomMedia } from "./RoomMedia";
import { CommonDataModel } from "./state/CommonDataModel";

const failed = new Error("no camera");

let host = recordingHost();
let dataModel: CommonDataModel;
let media: RoomMedia;

/** The calls to the engine, with their arguments. */
const asked = () =>
  host.calls.filter(({ channel }) => channel === "portixsonari").map(({ method, args }) => [method, args]);

async function tell(broadcastName: string, broadcastData: object): Promise<void> {
  host.emit("portixsonari_event_channel", { broadcastName, broadcastData });
  await host.settle();
}

beforeEach(async () => {
  host = recordingHost({ portixsonari: { createEngine: 0, leaveRoom: 0, stopVideoPreview: failed } });
  connectHost(host);
  signedIn.change({ uid: "7" });
  media?.unregister();
  dataModel = new CommonDataModel({ meetingId: "1", roomId: "2" });
  media = new RoomMedia(dataModel, { onRecordScreen: () => {} });
  media.register();
  await PortixSonari.createEngine({ appId: "1", area: 7 });
  host.calls.length = 0;
});

test("the user's devices wait for the media room, and his camera also for his answer", async () => {
  dataModel.userHardwareState.change({ isMicOff: true, isCameraOff: true });
  dataModel.change({ isCameraAlertShowing: true });
  media.pushLocalStream();
  await host.settle();
  expect(asked()).toEqual([]);

  await tell("onJoinRoomSuccess", { uid: "7", roomName: "3" });
  expect(asked()).toContainEqual(["stopLocalAudioStream", { stopped: true }]);
  expect(asked().map(([method]) => method)).not.toContain("stopLocalVideoStream");

  dataModel.change({ isCameraAlertShowing: false });
  media.pushLocalStream();
  await host.settle();
  expect(asked()).toContainEqual(["stopLocalVideoStream", { stopped: true }]);
});

test("events of the media room update the member", async () => {
  const member = dataModel.members.add("8");
  await tell("onRemoteAudioStopped", { uid: "8", stopped: false });
  await tell("onRemoteVideoStopped", { uid: "8", stopped: false });
  await tell("onRemoteVideoPlay", { uid: "8", width: 640, height: 360 });
  await tell("onPlayVolumeIndication", { speakers: [{ uid: "8", volume: 40, pts: 1 }], totalVolume: 40 });
  await tell("onCaptureVolumeIndication", { totalVolume: 9, cpt: 1, micVolume: 9 });
  expect(member).toMatchObject({ isAudioOff: false, isVideoOff: false, videoPlay: true, volume: 40 });
  expect(dataModel.self.volume).toBe(9);

  await tell("onRemoteVideoStopped", { uid: "8", stopped: true });
  expect(member).toMatchObject({ isVideoOff: true, videoPlay: false });
});

test("while the line is too slow for video, a member is shown as if his camera was off, until his next frame", async () => {
  const member = dataModel.members.add("8");
  const play = () => tell("onRemoteVideoPlay", { uid: "8", width: 640, height: 360 });
  dataModel.members.setUserVideoStop("7", false);
  await tell("onRemoteVideoHeldBack", { isHeldBack: true });
  // The user's own video is not missing.
  expect(dataModel.members.isVideoMissing).toBe(false);
  await tell("onRemoteVideoHeldBack", { isHeldBack: false });

  await tell("onRemoteVideoStopped", { uid: "8", stopped: false });
  await play();
  await tell("onRemoteVideoHeldBack", { isHeldBack: true });
  await play();
  expect(member).toMatchObject({ isVideoOff: false, videoPlay: false });
  expect(dataModel.members.isVideoMissing).toBe(true);

  await tell("onRemoteVideoHeldBack", { isHeldBack: false });
  expect(dataModel.members.isVideoMissing).toBe(false);
  expect(member.videoPlay).toBe(false);
  await play();
  expect(member.videoPlay).toBe(true);
});

test.each([
  { txQuality: 2, rxQuality: 4, usable: true },
  { txQuality: 4, rxQuality: 2, usable: false },
  { txQuality: 1, rxQuality: 5, usable: false },
  { txQuality: 0, rxQuality: 0, usable: true },
])(
  "with quality $txQuality for sending and $rxQuality for receiving, the user's network is usable: $usable",
  async ({ usable, ...quality }) => {
    await tell("onNetworkQuality", { uid: "0", ...quality });
    expect(dataModel.self.canUseNetwork).toBe(usable);
  },
);

test("leaves the media room even if the camera fails", async () => {
  media.leaveRoom();
  await host.settle();
  expect(asked()).toContainEqual(["leaveRoom", {}]);
  expect(asked()).toContainEqual(["switchFrontCamera", { bFront: true }]);
});
