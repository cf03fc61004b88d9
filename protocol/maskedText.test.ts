import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { QueryRoomTemplateInfoResSchema } from "./generated/meetingroom_pb";
import { CreateBlobixTokenResSchema } from "./generated/usergroup_pb";
import { maskedText } from "./maskedText";

test("a message shows its fields, but no password, title or phone number", () => {
  const templateInfo = { roomid: "7", joinpasswd: "123456", hostpasswd: "", maxmember: 0 };
  const answer = create(QueryRoomTemplateInfoResSchema, { rescode: 0, templateInfo, ext: { JoinPasswd: "123456" } });
  expect(JSON.parse(maskedText(answer))).toEqual({
    rescode: 0,
    templateInfo: { roomid: "7", joinpasswd: "***", hostpasswd: "", maxmember: 0 },
    ext: { JoinPasswd: "***" },
  });
  expect(maskedText({ title: "Merger", memberStatus: { name: "Ada", phone: "13800000001" } })).toBe(
    '{"title":"***","memberStatus":{"name":"Ada","phone":"***"}}',
  );
  expect(maskedText(create(CreateBlobixTokenResSchema, { token: "secret" }))).not.toContain("secret");
});

test("only the number of bytes is shown, and links lose their password", () => {
  const record = { mRequestData: new Uint8Array(9), seq: -1n, url: "https://site.example/m?id=7&pwd=ab12#x" };
  expect(maskedText(record)).toBe(
    '{"mRequestData":"<9 bytes>","seq":"-1","url":"https://site.example/m?id=7&pwd=***#x"}',
  );
});
