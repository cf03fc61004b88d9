import { beforeEach, expect, test } from "vitest";
import { KVToast } from "../../core/KVToast";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { switchCamera, switchMic } from "./ownDevices";
import { CommonDataModel } from "./state/CommonDataModel";

const notThere = -1;
let host = recordingHost();
let room: CommonDataModel;

beforeEach(() => {
  const openedUnlessStopped = ({ stopped }: { stopped: boolean }) => (stopped ? 0 : notThere);
  host = recordingHost({
    portixsonari: {
      stopLocalAudioStream: openedUnlessStopped,
      stopLocalVideoStream: openedUnlessStopped,
      startVideoPreview: 0,
      stopVideoPreview: 0,
      setVideoCaptureOrientation: 0,
      enableBeauty: 0,
      setLocalVideoMirrorMode: 0,
      switchAudioDenoise: 0,
      setAudioDenoiseMaskValue: 0,
    },
    portixlogger: { info: null },
  });
  connectHost(host);
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
  room = new CommonDataModel({ meetingId: "5", roomId: "6" });
  room.change({ hasJoinedMedia: true });
});

test.each([
  ["microphone", switchMic, "isMicOff", "isAudioOff"],
  ["camera", switchCamera, "isCameraOff", "isVideoOff"],
] as const)("a %s that cannot be opened is shown as off, and the user is told", async (_, turn, device, list) => {
  KVToast.loadingDismiss();
  turn(room, false);
  expect([room.userHardwareState[device], room.self[list]]).toEqual([false, false]);
  await host.settle();
  await host.settle();
  expect([room.userHardwareState[device], room.self[list]]).toEqual([true, true]);
  expect(KVToast.current?.text).toMatch(/permission in system settings/);
});

test("a user who has left meanwhile is not told", async () => {
  KVToast.loadingDismiss();
  switchMic(room, false);
  room.change({ hasJoinedMedia: false });
  await host.settle();
  await host.settle();
  expect(KVToast.current).toBeUndefined();
});

test("switching the microphone hides the old message about it", () => {
  KVToast.show("Microphone on");
  switchMic(room, true);
  expect(KVToast.current).toBeUndefined();
});
