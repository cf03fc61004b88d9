import { beforeEach, expect, test } from "vitest";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../requests/testServer";
import { RoomTemplate } from "./roomTemplate";

let answers: TestAnswers;

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
  answers = {};
  connectHost(
    recordingHost({
      portix_service: { sendRequestWithParameters: testServer(answers) },
      portixtallyo: { reportMetrics: null },
      portixlogger: { info: null, error: null },
    }),
  );
});

const openRoom = () => new RoomTemplate({ defaultName: () => "Ada's room" });

test("a late template keeps the user's changes, and is sent back with its other bits unchanged", async () => {
  answers.QueryRoomTemplateInfo = () => ({
    templateInfo: {
      joinpasswd: "1234",
      hostpasswd: "99",
      roomTemplateStatus: 8,
      roomTemplateAuthority: 16,
      maxmember: 5,
    },
  });
  const room = openRoom();
  expect(room.toSend()).toMatchObject({ roomTemplateStatus: 15, roomTemplateAuthority: 0, joinpasswd: "" });
  room.change({ roomname: "Monday", isMuteOnJoin: false });
  expect(await room.load()).toBeUndefined();
  expect(room.settings).toMatchObject({
    roomname: "Monday",
    isOpenPassword: true,
    joinpasswd: "1234",
    isMuteOnJoin: false,
    isCameraOffOnJoin: false,
    isHostVideoOff: true,
  });
  const kept = { hostpasswd: "99", roomTemplateAuthority: 16, maxmember: 5 };
  expect(room.toSend()).toMatchObject({ ...kept, roomname: "Monday", joinpasswd: "1234", roomTemplateStatus: 9 });
  room.change({ isOpenPassword: false });
  expect([room.toSend().joinpasswd, room.settings.joinpasswd]).toEqual(["", "1234"]);
});

test("after a refusal, the next call asks for the template again", async () => {
  let asked = 0;
  answers.QueryRoomTemplateInfo = () => {
    asked += 1;
    return asked === 1 ? undefined : { rescode: asked === 2 ? 3600099 : 0, templateInfo: { roomTemplateStatus: 0 } };
  };
  const room = openRoom();
  expect(await Promise.all([room.load(), room.load()])).toEqual(Array(2).fill("Network is unavailable"));
  expect(await room.load()).toBeTruthy();
  expect(room.settings).toMatchObject({ roomname: "", isMuteOnJoin: false });
  expect(await room.load()).toBeUndefined();
  expect(room.settings).toMatchObject({ roomname: "Ada's room", isMuteOnJoin: true });
  await room.load();
  expect(asked).toBe(3);
});
