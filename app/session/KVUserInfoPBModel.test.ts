import { create, toBinary } from "@bufbuild/protobuf";
import { beforeEach, expect, test } from "vitest";
import { GetBaseUserInfoResSchema } from "../../protocol/generated/usergroup_pb";
import { signedIn } from "../core/signedIn";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { KVUserInfoPBModel } from "./KVUserInfoPBModel";
import { UserInfo } from "./UserInfo";

const { userInfo } = UserInfo;

function answering(rescode: number, uinfo: object): void {
  const mResponseData = toBinary(GetBaseUserInfoResSchema, create(GetBaseUserInfoResSchema, { rescode, uinfo }));
  connectHost(
    recordingHost({
      portix_service: { sendRequestWithParameters: { mResCode: 0, mResponseData } },
      portixtallyo: { reportMetrics: null },
      portixlogger: { info: null, error: null, debug: null },
    }),
  );
}

beforeEach(() => {
  signedIn.change({ uid: "7" });
  userInfo.belongTo("7");
  userInfo.change({ nick: "Anna", email: "anna@example.org", comId: "3" });
});

test("a profile without a nickname keeps the current one", async () => {
  answering(0, { email: "a@example.org", comId: "0", uac: 86 });
  await KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
  expect(userInfo).toMatchObject({ nick: "Anna", email: "a@example.org", comId: "0" });
  expect(signedIn.areaCode).toBe(86);
});

test("a refusal leaves the profile unchanged", async () => {
  answering(3640002, {});
  expect(await KVUserInfoPBModel.vmtgGrpmgrGetUserinfo()).toMatchObject({ rescode: 3640002 });
  expect(userInfo).toMatchObject({ email: "anna@example.org", comId: "3" });
});

test("a late answer is ignored if another user has signed in", async () => {
  answering(0, { nick: "Anna", email: "anna@example.org" });
  const asking = KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
  signedIn.change({ uid: "8" });
  userInfo.belongTo("8");
  await asking;
  expect(userInfo).toMatchObject({ nick: "", email: "" });
});
