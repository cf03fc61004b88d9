/*
 * Plays a user's saves against a test server: one without a name, one that the server refuses and
 * one that succeeds. It checks what was sent, what the user was told and whether the page is still
 * open.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { RoomTemplateInfo } from "../../../protocol/generated/global_pb";
import { KVToast } from "../../core/KVToast";
import { PageStack } from "../../core/navigation/PageStack";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { KVMyMeetRoomPageState } from "./KVMyMeetRoomPageState";

/**
 * Shared with the server made before each test, which looks up the answers that a test adds later.
 */
const answers: TestAnswers = {};

beforeEach(() => {
  // The test compares a toast with its English text.
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
  const portix_service = { sendRequestWithParameters: testServer(answers) };
  connectHost(recordingHost({ portix_service, portixtallyo: { reportMetrics: null }, portixlogger: { info: null } }));
});

afterEach(() => {
  signedIn.clear();
  KVToast.loadingDismiss();
});

test("the page stays open until its settings are saved, and sends back hidden fields unchanged", async () => {
  const saved: RoomTemplateInfo[] = [];
  answers.QueryRoomTemplateInfo = () => ({
    templateInfo: {
      roomname: "Attic",
      hostpasswd: "99",
      maxmember: 5,
      roomTemplateStatus: 14,
      roomTemplateAuthority: 32,
    },
  });
  answers.SetRoomTemplateInfo = ({ templateInfo }: { templateInfo: RoomTemplateInfo }) => {
    saved.push(templateInfo);
    // The first save is refused. The empty second answer leaves rescode at its default of 0, which
    // counts as success.
    return saved.length > 1 ? {} : { rescode: 3600099 };
  };
  const stack = new PageStack();
  stack.push({ draw: () => null });
  const page = stack.push({ draw: () => null });
  const state = new KVMyMeetRoomPageState();
  // Waits for the template, so that the edits below are made to loaded settings.
  await state.room.load();

  state.room.change({ roomname: "" });
  await state.save(page);
  // An empty name stops the save before a request is made.
  expect([KVToast.current?.text, saved]).toEqual(["Enter topic", []]);

  state.room.change({ roomname: "Cellar", isMuteOnJoin: false, isHostVideoOff: true });
  await state.save(page);
  expect([KVToast.current?.text !== "Enter topic", page.isOpen]).toEqual([true, true]);
  // Saves again without new edits, so the refused ones must have been kept.
  await state.save(page);
  expect(page.isOpen).toBe(false);
  const kept = { hostpasswd: "99", maxmember: 5, roomTemplateAuthority: 32 };
  // The two changed switches turn 14 into 11: 4 is taken away and 1 added, while 8 and 2 stay.
  expect(saved[1]).toMatchObject({ ...kept, roomname: "Cellar", roomTemplateStatus: 11 });
});
