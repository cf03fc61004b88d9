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

/** Hands a successful answer over, unless it comes so late that somebody else is signed in. */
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
  /** Brings `UserInfo` up to date. Never rejects: look at the result code, as with the next two. */
  vmtgGrpmgrGetUserinfo() {
    const called = UserGroup.vmtgGrpmgrGetUserinfo;
    return keep(ask(called, {}).catch(toRefusal(called)), (answer) => {
      showProfile(answer);
      unawaited(KVAppsFlyerReporter.reportLoginSuccessT0T5(), "KVAppsFlyerReporter");
    });
  },

  /** Changes nickname and picture, or one of them: what is empty stays as it is. */
  vmtgGrpmgrSetUserInfo({ headUrl = "", nick = "" }) {
    const called = UserGroup.vmtgGrpmgrSetNick;
    const profile = { images: headUrl || userInfo.headUrl, nick: nick || userInfo.nick };
    return keep(ask(called, profile).catch(toRefusal(called)), (answer) => {
      showProfile(answer);
      userInfo.isNew = false;
    });
  },

  /** The name in the company's address book. */
  vmtgGrpmgrGetPersonalName({ comId }: { comId: string }) {
    const called = UserGroup.vmtgGrpmgrGetPersonalName;
    return keep(ask(called, { comId }).catch(toRefusal(called)), ({ name }) => userInfo.change({ name }));
  },

  /** A token to store a picture under that name. Rejects when no answer comes, as the next two do. */
  vmtgCreateBlobixToken: (picture: { filename: string; bucket: string }) =>
    ask(UserGroup.vmtgCreateBlobixToken, picture),

  /** What new meetings begin with, by the id of a user, a room or a meeting. */
  vmtgRoommgrQueryRoomTemplateInfo: (request: string, requestType: RequestType) =>
    ask(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, { request, requestType }),
  vmtgRoommgrSetRoomTemplateInfo: (request: string, requestType: RequestType, templateInfo: RoomTemplateInfo) =>
    ask(MeetingRoomName.vmtgRoommgrSetRoomTemplateInfo, { request, requestType, templateInfo }),
};
