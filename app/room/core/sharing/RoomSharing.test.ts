import { afterEach, beforeEach, expect, test } from "vitest";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import type { UpdateMeetingShareStatusReq } from "../../../../protocol/generated/meeting_pb";
import { KVToast } from "../../../core/KVToast";
import { signedIn } from "../../../core/signedIn";
import { KVLocaleManager } from "../../../core/texts/KVLocaleManager";
import { connectHost } from "../../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../../platform/channels/recordingHost";
import { cannotCapture } from "../../../platform/device/canCaptureScreen";
import { frame } from "../../../platform/frame/frame";
import { testServer } from "../../../requests/testServer";
import type { BoardSession } from "../../../whiteboard/session/BoardSession";
import type { LivingModeBase } from "../modes/LivingModeBase";
import { LivingModeMixin } from "../modes/LivingModeMixin";
import { CommonDataModel } from "../state/CommonDataModel";
import { RoomSharing } from "./RoomSharing";

const { MFShareScreen: screen, MFWhiteboard: whiteboard, MFShareMedia: media } = MemberStatusFlag;
const [nobody, self, ann, ben] = ["0", "7", "8", "9"];

/** A promise that the test resolves. */
function later<Answer>() {
  let answer: (value: Answer) => void = () => {};
  const promise = new Promise<Answer>((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}

let host: RecordingHost;
let dataModel: CommonDataModel;
let mode: LivingModeBase;
let sharing: RoomSharing;
/** What the service was told about the user's share, as "on 4" or "off 4". */
let told: string[];
let service: ReturnType<typeof later<object | undefined>>;
let board: ReturnType<typeof later<boolean>>;
let session: BoardSession | undefined;
let choice: ReturnType<typeof later<number>>;
let stopFollowing = () => {};

beforeEach(() => {
  // The whiteboard rotates the app only on phones.
  frame.change({ large: true });
  KVLocaleManager.localeManager.setLocale("en_US");
  KVToast.loadingDismiss();
  signedIn.change({ uid: self });
  told = [];
  service = later();
  board = later();
  session = undefined;
  choice = later();
  const sonari = `stopLocalVideoStream stopVideoPreview startVideoPreview setVideoCaptureOrientation enableBeauty
    setLocalVideoMirrorMode stopAllRemoteVideoStreams recordScreen setVideoCaptureOrientation`.split(/\s+/);
  host = recordingHost({
    portixsonari: {
      ...Object.fromEntries(sonari.map((operation) => [operation, 0])),
      chooseScreen: () => choice.promise,
    },
    portix_service: {
      sendRequestWithParameters: testServer({
        UpdateMeetingShareStatus: ({ operType, MemberFStatus }: UpdateMeetingShareStatusReq) => {
          told.push(`${operType === 0 ? "on" : "off"} ${MemberFStatus}`);
          return operType === 0 ? service.promise : {};
        },
      }),
    },
    portix_acctra: { getOptWithParameters: { opt: "ticket" } },
    portixlogger: { info: null, error: null },
    portixtallyo: { reportTimesEvent: null, reportMetrics: null },
  });
  connectHost(host);
  dataModel = new CommonDataModel({ meetingId: "5", roomId: "6" });
  dataModel.change({ hasJoinedMedia: true });
  dataModel.userHardwareState.change({ isCameraOff: false });
  mode = new LivingModeMixin();
  sharing = new RoomSharing({
    dataModel,
    whiteboard: {
      create: () => board.promise,
      get session() {
        return session;
      },
      join: () => board.promise,
      end: () => {
        board.answer(false);
        board = later();
      },
    },
    switchMode(next) {
      if (next.kind === mode.kind) return;
      mode.modeDidFinished();
      mode = next;
      mode.modeDidSet();
    },
  });
  stopFollowing = sharing.followState();
});

afterEach(() => stopFollowing());

/** Changes the state in the same way as a push, a late join or a reconnect. */
function share(uid: string | undefined, kind = 0): void {
  if (uid === nobody) dataModel.updateShareStatus(0, dataModel.share.shareUid, false);
  else dataModel.updateShareStatus(kind, uid as string, true);
}

const settle = async () => {
  for (let turn = 0; turn < 5; turn += 1) await host.settle();
};

/** The calls that start and stop the capture. */
const captures = () =>
  host.calls
    .filter(({ method }) => method === "recordScreen")
    .map(({ args }) => ((args as { isStop: boolean }).isStop ? "stop" : "publish"));

test.each([
  ["nobody shares", nobody, 0, "normal", []],
  ["another member shares his screen", ann, screen, "presentation", []],
  ["another member shares media", ann, media, "presentation", []],
  ["another member shares the whiteboard", ann, whiteboard, "whiteboard", []],
  ["a screen share is left over from an earlier page of the user", self, screen, "normal", ["off 4"]],
  ["the user's whiteboard goes on after a reload", self, whiteboard, "whiteboard", []],
])("%s", async (_, uid, kind, shown, requests) => {
  share(uid, kind);
  board.answer(true);
  await settle();
  expect([mode.kind, told]).toEqual([shown, requests]);
  share(nobody);
  expect(mode.kind).toBe("normal");
});

test("another share replaces the current one; a whiteboard that is ready too late is not shown", async () => {
  share(ann, whiteboard);
  share(ben, screen);
  board.answer(true);
  await settle();
  expect(mode.kind).toBe("presentation");
  share(ann, whiteboard);
  expect(mode.kind).toBe("normal");
  board.answer(true);
  await settle();
  expect(mode.kind).toBe("whiteboard");
});

test.each([true, false])(
  "a whiteboard hides the room's bars and restores them at the end: %s",
  async (isHoverShowing) => {
    dataModel.change({ isHoverShowing });
    share(ann, whiteboard);
    board.answer(true);
    await settle();
    expect(dataModel.isHoverShowing).toBe(false);
    dataModel.change({ isHoverShowing: !isHoverShowing });
    share(nobody);
    expect(dataModel.isHoverShowing).toBe(isHoverShowing);
  },
);

test.each(["before", "after"])("the user's screen share starts when the push comes %s the answer", async (order) => {
  void sharing.chooseScreen();
  await settle();
  expect(told).toEqual([]);
  choice.answer(0);
  await settle();
  void sharing.begin(screen);
  await settle();
  // The ticket does not wait for the service's answer.
  expect(host.calls.map(({ method }) => method)).toContain("getOptWithParameters");
  if (order === "before") share(self, screen);
  service.answer({});
  await settle();
  share(self, screen);
  await settle();
  expect([mode.kind, told, captures()]).toEqual(["screenShare", ["on 4"], ["publish"]]);

  sharing.onRecordScreen(false);
  expect(mode.kind).toBe("normal");
  await settle();
  expect([told, captures()]).toEqual([
    ["on 4", "off 4"],
    ["publish", "stop"],
  ]);
});

test.each([
  ["who does not want to is told nothing", -1, undefined],
  ["whose system forbids it is told", cannotCapture, "Sharing failure"],
])("a user %s", async (_, answer, toast) => {
  const isChosen = sharing.chooseScreen();
  choice.answer(answer);
  expect([await isChosen, sharing.own, KVToast.current?.text]).toEqual([false, undefined, toast]);
});

test("if another member shares first while the user is choosing, nothing is sent or captured", async () => {
  const isChosen = sharing.chooseScreen();
  share(ann, screen);
  choice.answer(0);
  expect(await isChosen).toBe(false);
  await settle();
  expect([mode.kind, told, captures()]).toEqual(["presentation", [], ["stop"]]);
});

test.each([
  ["refuses", { rescode: 3630002 }],
  ["does not answer", undefined],
])("a share ends completely when the service %s", async (_, answer) => {
  void sharing.begin(screen);
  service.answer(answer);
  await settle();
  expect([mode.kind, sharing.own, captures(), told]).toEqual(["normal", undefined, ["stop"], ["on 4", "off 4"]]);
});

test("an answer after the stop does not start the share", async () => {
  void sharing.begin(screen);
  await settle();
  sharing.stop();
  service.answer({});
  await settle();
  expect([mode.kind, told]).toEqual(["normal", ["on 4", "off 4"]]);
});

test("a whiteboard that cannot be created ends its share", async () => {
  void sharing.begin(whiteboard);
  service.answer({});
  await settle();
  expect([mode.kind, told]).toEqual(["normal", ["on 16"]]);
  board.answer(false);
  await settle();
  expect([mode.kind, told]).toEqual(["normal", ["on 16", "off 16"]]);
  expect(KVToast.current?.text).toBe("Whiteboard creation failed");
});

test("the whiteboard of a member who has left goes on as it is, also if it is the user's now", async () => {
  share(ann, whiteboard);
  board.answer(true);
  await settle();
  session = {} as BoardSession;
  const shown = mode;
  share(self, whiteboard);
  expect([mode, sharing.own?.kind, told]).toEqual([shown, whiteboard, []]);
  expect(KVToast.current?.text).toContain("yours now");
  sharing.stop();
  expect(mode.kind).toBe("normal");
});

test("a phone call does not end the user's whiteboard, nor does he when he leaves", async () => {
  share(self, whiteboard);
  board.answer(true);
  await settle();
  sharing.stopScreen();
  sharing.leave();
  await settle();
  expect(told).toEqual([]);
});

test("if a stop was lost, the whiteboard does not come back, but is stopped again", async () => {
  share(self, whiteboard);
  board.answer(true);
  await settle();
  sharing.stop();
  share(self, whiteboard);
  await settle();
  expect([mode.kind, told]).toEqual(["normal", ["off 16", "off 16"]]);
});

test("a share ends when the user loses the right to it, but not with another right", async () => {
  void sharing.begin(screen);
  service.answer({});
  await settle();
  dataModel.self.banAuthority(whiteboard);
  expect(mode.kind).toBe("screenShare");
  dataModel.self.banAuthority(screen);
  expect(mode.kind).toBe("normal");
  expect(KVToast.current?.text).toBe("No permission to share screen");
});

test("the user can leave while his whiteboard loads after a reload; if he loses the right meanwhile, it is not shown", async () => {
  share(self, whiteboard);
  await settle();
  // Otherwise the room would be covered.
  expect(sharing.own).toBeUndefined();
  dataModel.self.banAuthority(whiteboard);
  board.answer(true);
  await settle();
  expect([mode.kind, told]).toEqual(["normal", ["off 16"]]);
});

test("the camera is not sent while the room shows none; afterwards it is as the user has set it", async () => {
  const isSent = () => {
    const calls = host.calls.filter(({ method }) => method === "stopLocalVideoStream");
    return (calls.at(-1)?.args as { stopped: boolean } | undefined)?.stopped === false;
  };
  share(ann, whiteboard);
  board.answer(true);
  await settle();
  expect([isSent(), dataModel.self.isVideoOff]).toEqual([false, true]);
  share(nobody);
  await settle();
  expect([isSent(), dataModel.self.isVideoOff]).toEqual([true, false]);
});
