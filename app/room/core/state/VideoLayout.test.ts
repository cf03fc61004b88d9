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
    "without a host, the user himself comes first, then the others by time of joining",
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
    "a host without the right to show video is left out",
    { 7: { ...canShow, joinTime: "2" }, 8: host, 9: { ...canShow, joinTime: "1" } },
    {},
    ["9", "7"],
  ],
  ["if nobody may show video, the user sees his own name", { 7: {}, 8: {} }, {}, ["7"]],
  [
    "the host's order is used, without unknown uids",
    { 7: canShow, 8: { ...canShow, ...host }, 9: {} },
    { control: true, layout: ["9", "77", "8"] },
    ["9", "8"],
  ],
  [
    "without an order from the host, only he is shown",
    { 7: canShow, 8: { ...canShow, ...host } },
    { control: true },
    ["8"],
  ],
  [
    "as host, the user himself comes first",
    { 7: { ...canShow, ...host }, 8: canShow, 9: canShow },
    { control: true, layout: ["9", "8"] },
    ["7", "9", "8"],
  ],
  [
    "a member who has just got the right comes last, and one without it is left out",
    { 7: { ...canShow, ...host }, 8: canShow, 9: canShow, 10: {} },
    { control: true, layout: ["10", "9"] },
    ["7", "9", "8"],
  ],
  [
    "the host keeps the place that he has given himself",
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

test("a page has four videos, or three over another member's screen", () => {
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
