import { isReadableName } from "../../protocol/isNickname";
import { getLocale } from "../core/texts/KVLocale";
import { RoomRequestModel } from "./RoomRequestModel";

/** Asks the server whether a screen name is allowed. If not, returns the reason for the user. */
export async function checkNickNameIsValid(nick: string): Promise<string | undefined> {
  if (!isReadableName(nick)) return getLocale("User_modify_none_null");
  const answer = await RoomRequestModel.checkIsSensitiveWord(nick);
  if (!answer) return getLocale("Sign_bad_network");
  return answer.rescode === 0 ? undefined : getLocale("Meeting_nickname_not_right");
}
