import { beforeEach, expect, test } from "vitest";
import { signedIn } from "../../../core/signedIn";
import { CommonDataModel } from "./CommonDataModel";
import type { MemberFacts } from "./OnlineUser";

let room: CommonDataModel;

beforeEach(() => {
  signedIn.change({ uid: "7" });
  room = new CommonDataModel({ meetingId: "5", roomId: "6" });
});

function add(uid: string, facts: Partial<MemberFacts>): void {
  room.addMember(uid);
  room.members.getUser(uid)?.change(facts);
}

const host = { roleType: 1 };
const canShow = { authority: 3 };

test.each<[string, Record<string, Partial<MemberFacts>>, { control?: boolean; layout?: string[] }, string[]]>([
  [
    "without a host the own member comes first, then who came first",
    { 7: { ...canShow, joinTime: "3" }, 8: { ...canShow, joinTime: "2" }, 9: { ...canShow, joinTime: "1" }, 10: {} },
    {},
    ["7", "9", "8"],
  ],
  [
    "a host comes first",
    { 7: { ...canShow, joinTime: "1" }, 8: { ...canShow, ...host, joinTime: "2" } },
    {},
    ["8", "7"],
  ],
  [
    "a host who may show nothing is not seen",
    { 7: { ...canShow, joinTime: "2" }, 8: host, 9: { ...canShow, joinTime: "1" } },
    {},
    ["9", "7"],
  ],
  ["who is alone without a right sees his own name", { 7: {}, 8: {} }, {}, ["7"]],
  [
    "a host who decides is followed, and strangers are left out",
    { 7: canShow, 8: { ...canShow, ...host }, 9: {} },
    { control: true, layout: ["9", "77", "8"] },
    ["9", "8"],
  ],
  [
    "a host who has decided nothing is seen alone",
    { 7: canShow, 8: { ...canShow, ...host } },
    { control: true },
    ["8"],
  ],
  [
    "the own member sees himself first when he decides",
    { 7: { ...canShow, ...host }, 8: canShow, 9: canShow },
    { control: true, layout: ["9", "8"] },
    ["7", "9", "8"],
  ],
  [
    "who has just got the right comes last, and who has lost it is gone",
    { 7: { ...canShow, ...host }, 8: canShow, 9: canShow, 10: {} },
    { control: true, layout: ["10", "9"] },
    ["7", "9", "8"],
  ],
  [
    "he keeps the place that he has given himself",
    { 7: { ...canShow, ...host }, 8: canShow, 9: canShow },
    { control: true, layout: ["9", "7", "8"] },
    ["9", "7", "8"],
  ],
])("%s", (_, members, { control, layout = [] }, order) => {
  if (control) room.rights.load(1);
  room.video.load(layout);
  for (const [uid, facts] of Object.entries(members)) add(uid, facts);
  expect(room.video.videoList.map(({ userId }) => userId)).toEqual(order);
});

test("a page holds four videos, and three beside somebody else's screen", () => {
  for (let uid = 11; uid <= 18; uid += 1) add(String(uid), canShow);
  const sizes = () => room.video.uidGroupMap.map(({ length }) => length);
  expect(sizes()).toEqual([4, 4, 1]);
  room.updateShareStatus(4, "11", true);
  expect(sizes()).toEqual([3, 3, 3]);
  room.updateShareStatus(4, "11", false);
  room.updateShareStatus(4, "7", true);
  expect(sizes()).toEqual([4, 4, 1]);
  room.removeMember("18");
  expect(sizes()).toEqual([4, 4]);
});
