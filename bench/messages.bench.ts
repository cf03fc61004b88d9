/*
 * Times 500 members going through protobuf and back, and the same fields going through JSON and
 * back. Both sides start from one plain object, so creating the message is part of the protobuf
 * figure.
 */
import { create, fromBinary, type MessageShape, toBinary } from "@bufbuild/protobuf";
import { test } from "vitest";
import { QueryMeetingMemberListResSchema } from "../protocol/generated/meeting_pb";
import { report, timeOf } from "./measure";

test("a member list of 500, written and read, against JSON of the same data", async () => {
  const members = Array.from({ length: 500 }, (_, index) => ({
    member: String(100_000 + index),
    roleType: index === 0 ? 1 : 0,
    MemberFAuthority: 3,
    name: `Member ${index}`,
    joinTime: "2026-01-05 09:30:00",
  }));
  const fields = { rescode: 0, rowsTotal: 500, memberStatus: members };
  let seen: MessageShape<typeof QueryMeetingMemberListResSchema> | undefined;
  const ours = await timeOf(100, () => {
    const message = create(QueryMeetingMemberListResSchema, fields);
    seen = fromBinary(QueryMeetingMemberListResSchema, toBinary(QueryMeetingMemberListResSchema, message));
  });
  const baseline = await timeOf(100, () => JSON.parse(JSON.stringify(fields)));
  // The last message that was read is kept outside the timed function to be checked here, without
  // adding to the measured time.
  if (seen?.memberStatus.length !== 500) throw new Error("The list was not read");
  // Without an aim, the report prints the ratio and gives no verdict.
  report("Member list of 500", { ours, baseline, unit: "ms" });
});
