import { create, fromBinary, isFieldSet, toBinary } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { TransformMatrixSchema, VmtgMtgmgrLayoutSchema } from "./generated/broadcast_pb";
import { MeetingLockReqSchema, type MeetingLockRes, MeetingLockResSchema } from "./generated/meeting_pb";
import { WhiteBoardGetIntervalNotifyReqSchema } from "./generated/whiteboard_pb";

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString("hex");

test("a field that is set to 0 is written, too", () => {
  const lock = create(MeetingLockReqSchema, { context: "", uid: "7", meetingid: "123456789", opertype: 0 });
  expect(hex(toBinary(MeetingLockReqSchema, lock))).toBe("0a00" + "1807" + "20959aef3a" + "2800");
});

test("the newest sequence, -1, takes ten bytes", () => {
  const catchUp = create(WhiteBoardGetIntervalNotifyReqSchema, { beginSeq: 0n, endSeq: -1n });
  expect(hex(toBinary(WhiteBoardGetIntervalNotifyReqSchema, catchUp))).toBe("3000" + "38ffffffffffffffffff01");
});

test("lists of ids are not packed, a matrix is", () => {
  const layout = create(VmtgMtgmgrLayoutSchema, { memberlist: ["7", "34359738375"] });
  expect(hex(toBinary(VmtgMtgmgrLayoutSchema, layout))).toBe("1007" + "108780808080" + "01");
  const matrix = create(TransformMatrixSchema, { matrix: [1, 0] });
  expect(hex(toBinary(TransformMatrixSchema, matrix))).toBe("0a08" + "0000803f" + "00000000");
});

test("an unknown field survives a round trip", () => {
  const bytes = Buffer.from("1000" + "fa0603616263", "hex");
  const answer: MeetingLockRes = fromBinary(MeetingLockResSchema, bytes);
  expect(isFieldSet(answer, MeetingLockResSchema.field.rescode)).toBe(true);
  expect(isFieldSet(answer, MeetingLockResSchema.field.description)).toBe(false);
  expect(hex(toBinary(MeetingLockResSchema, answer))).toBe(hex(bytes));
});
