import { KVToast } from "../core/KVToast";
import { getLocale } from "../core/texts/KVLocale";
import { RoomRequestModel } from "./RoomRequestModel";

/** Whether the server lets a screen name pass. If it does not, or does not answer, the user has been told. */
export async function checkNickNameIsValid(nick: string): Promise<boolean> {
  const answer = await RoomRequestModel.checkIsSensitiveWord(nick);
  if (answer?.rescode === 0) return true;
  KVToast.show(getLocale(answer ? "Meeting_nickname_not_right" : "Sign_bad_network"));
  return false;
}
