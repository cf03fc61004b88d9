import { expect, test } from "vitest";
import { openTestRoom } from "./testRoom";

const names = (members: readonly { userName: string }[]) => members.map(({ userName }) => userName);

test("a room fills with its members, their rights and names", async () => {
  const { room, settle } = await openTestRoom({
    members: {
      7: { MemberFAuthority: 3, joinTime: "2024-05-31 09:30:02" },
      8: { MemberFAuthority: 1, nick: "Ann", joinTime: "2024-05-31 09:30:01" },
      9: { MemberFAuthority: 255, nick: "Zoe", roleType: 1, joinTime: "2024-05-31 09:30:03" },
      10: { nick: "Bob", sysNoteFlag: 2, joinTime: "2024-05-31 09:30:04" },
    },
  });
  await settle();
  expect(names(room.members.onlineList)).toEqual(["Me", "Zoe", "Ann", "Bob"]);
  expect(names(room.members.speakingList)).toEqual(["Me", "Zoe", "Ann"]);
  expect(names(room.video.videoList)).toEqual(["Zoe", "Me"]);
  expect(names(room.requests.requestingList)).toEqual(["Bob"]);
});
