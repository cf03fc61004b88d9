import { create } from "@bufbuild/protobuf";
import { beforeEach, expect, test } from "vitest";
import type { MeetingInviteReq } from "../../protocol/generated/meeting_pb";
import { MemberInfoSchema } from "../../protocol/generated/usergroup_pb";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { inviteMembers } from "./inviteMembers";
import { testServer } from "./testServer";

const colleagues = Array.from({ length: 1200 }, (_, at) => create(MemberInfoSchema, { uid: String(at + 1) }));

let sent: number[] = [];
let answers: (object | undefined)[] = [];

beforeEach(() => {
  sent = [];
  const server = testServer({
    MeetingInvite({ memberInfos }: MeetingInviteReq) {
      sent.push(memberInfos?.memberInfo.length ?? 0);
      return answers.shift();
    },
  });
  connectHost(recordingHost({ portix_service: { sendRequestWithParameters: server } }));
});

const done = { rescode: 0 };

test.each([
  ["everybody", [done, done, done], 0, [500, 500, 200]],
  ["nobody after a refusal", [done, { rescode: 3630002 }, done], 3630002, [500, 500]],
  ["nobody after a lost connection", [undefined, done], 0xffffffff, [500]],
])("many colleagues are invited in several requests: %s", async (_, given, rescode, sizes) => {
  answers = given;
  const answer = await inviteMembers("5", colleagues);
  expect(answer.rescode >>> 0).toBe(rescode);
  expect(sent).toEqual(sizes);
});
