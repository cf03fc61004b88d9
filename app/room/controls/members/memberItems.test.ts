import { expect, test } from "vitest";
import { openTestRoom } from "../../core/exchange/testRoom";
import type { RoomController } from "../../core/RoomController";
import { memberItems } from "./memberItems";

const host = { MemberFAuthority: 255, roleType: 1 };
const member = { MemberFAuthority: 3 };
const barred = { MemberFAuthority: 0 };
const byPhone = { MemberFAuthority: 1, memberType: 1 };

const chat = "Meet_Action_Chat";
const full = "Meeting_all_screen";
const ofHost = ["Meeting_remove", "Meeting_set_host", chat, full];
const share = "Meeting_allow_share_to_every_one";

test.each<[string, typeof member, typeof member | undefined, string[]]>([
  ["a host for a member", host, member, [...ofHost, "Meet_Action_CloseCamera", "Meet_Action_CloseMic", share]],
  ["a host for one without rights", host, barred, [...ofHost, "Meet_Action_OpenCamera", "Meet_Action_OpenMic", share]],
  ["a host for a member on the phone", host, byPhone, ["Meeting_remove", "Meet_Action_CloseMic"]],
  ["a member for another", member, member, [chat, full]],
  ["a member for one on the phone", member, byPhone, []],
  ["a member for himself", member, undefined, ["Room_open_camera", "Room_open_mirco", full]],
  ["a member without rights for himself", barred, undefined, ["Room_open_camera", "Room_Mic_apply", full]],
])("the actions of %s", async (_, own, other, items) => {
  const { room: dataModel, settle } = openTestRoom({ members: { 7: own, ...(other && { 8: other }) } });
  await settle();
  const about = dataModel.members.getUser(other ? "8" : "7") ?? dataModel.self;
  const offered = (isInList: boolean) =>
    memberItems({
      room: { dataModel } as RoomController,
      member: about,
      isInList,
      close() {},
      ordered: { current: false },
    }).map(({ text }) => text);
  const withoutVideo = items.filter((item) => item !== full);
  expect([offered(false), offered(true)]).toEqual([items, withoutVideo]);

  dataModel.updateShareStatus(4, "9", true);
  expect(offered(false)).toEqual(withoutVideo);

  if (own !== host) return;
  dataModel.markHostDidChange("8");
  expect(offered(true)).toEqual(other === byPhone ? [] : [chat]);
});
