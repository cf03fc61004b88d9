import type { DescMessage, MessageInitShape, MessageShape } from "@bufbuild/protobuf";
import { MeetingRoomName, type ServerFunction, UserGroup } from "../../protocol/catalogue";
import type { BaseUserInfo, RequestType, RoomTemplateInfo } from "../../protocol/generated/global_pb";
import { maskedText } from "../../protocol/maskedText";
import { KVLogger, unawaited } from "../core/log/KVLogger";
import { KVAppsFlyerReporter } from "../core/reports/KVAppsFlyerReporter";
import { signedIn } from "../core/signedIn";
import { send, toRefusal } from "../requests/send";
import { KVPermissionModel } from "./KVPermissionModel";
import { UserInfo } from "./UserInfo";

const { userInfo } = UserInfo;

async function ask<Request extends DescMessage, Response extends DescMessage>(
  called: ServerFunction<Request, Response>,
  fields: MessageInitShape<Request>,
): Promise<MessageShape<Response>> {
  const answer = await send(called, fields);
  KVLogger.logInfo(`${called.name} resp-->${maskedText(answer)}`);
  return answer;
}

/** Applies a successful answer, unless another user has signed in meanwhile. */
async function keep<Answer extends { rescode: number }>(
  answering: Promise<Answer>,
  apply: (answer: Answer) => void,
): Promise<Answer> {
  const { uid } = signedIn;
  const answer = await answering;
  if (answer.rescode === 0 && uid === signedIn.uid) apply(answer);
  return answer;
}

function showProfile({ uinfo }: { uinfo?: BaseUserInfo | undefined }): void {
  if (!uinfo) return;
  const { nick, images, name, email, mobile, uac, comId, permissionFlag } = uinfo;
  userInfo.change({ headUrl: images, name, email, mobile, comId, ...(nick && { nick }) });
  userInfo.complete();
  signedIn.change({ areaCode: uac });
  KVPermissionModel.permissionStore.setPermissionFlag(permissionFlag);
}

/** The signed-in user's own data. */
export const KVUserInfoPBModel = {
  /** Updates `UserInfo`. Like the next two, it never rejects: check the result code. */
  vmtgGrpmgrGetUserinfo() {
    const called = UserGroup.vmtgGrpmgrGetUserinfo;
    return keep(ask(called, {}).catch(toRefusal(called)), (answer) => {
      showProfile(answer);
      unawaited(KVAppsFlyerReporter.reportLoginSuccessT0T5(), "KVAppsFlyerReporter");
    });
  },

  /** Changes nickname, picture or both. Empty values are left unchanged. */
  vmtgGrpmgrSetUserInfo({ headUrl = "", nick = "" }) {
    const called = UserGroup.vmtgGrpmgrSetNick;
    const profile = { images: headUrl || userInfo.headUrl, nick: nick || userInfo.nick };
    return keep(ask(called, profile).catch(toRefusal(called)), (answer) => {
      showProfile(answer);
      userInfo.isNew = false;
    });
  },

  /** Gets the user's name in the company's address book. */
  vmtgGrpmgrGetPersonalName({ comId }: { comId: string }) {
    const called = UserGroup.vmtgGrpmgrGetPersonalName;
    return keep(ask(called, { comId }).catch(toRefusal(called)), ({ name }) => userInfo.change({ name }));
  },

  /** Gets a token to upload a picture under that name. Like the next two, it rejects if no answer comes. */
  vmtgCreateBlobixToken: (picture: { filename: string; bucket: string }) =>
    ask(UserGroup.vmtgCreateBlobixToken, picture),

  /** The default settings of new meetings. `request` is the id of a user, a room or a meeting. */
  vmtgRoommgrQueryRoomTemplateInfo: (request: string, requestType: RequestType) =>
    ask(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, { request, requestType }),
  vmtgRoommgrSetRoomTemplateInfo: (request: string, requestType: RequestType, templateInfo: RoomTemplateInfo) =>
    ask(MeetingRoomName.vmtgRoommgrSetRoomTemplateInfo, { request, requestType, templateInfo }),
};
