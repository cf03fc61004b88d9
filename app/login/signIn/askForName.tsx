import { firstNickname } from "../../../protocol/isNickname";
import { KVDialogUtils } from "../../components/readyDialogs/KVDialogUtils";
import { KVToast } from "../../core/KVToast";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { UserInfo } from "../../session/UserInfo";

/** Asks a new user for his name. The dialog closes when the server has accepted one. */
export function askForName(onNamed: () => void): void {
  const { nick } = UserInfo.userInfo;
  const { uid } = signedIn;
  KVDialogUtils.showModifyNick({
    // The service names a new account in English.
    defaultName: nick === firstNickname(uid) ? getLocale("Meeting_user", ` ${uid}`) : nick,
    barrierDismissible: false,
    async onCheckNameIsValid(nick, dialog) {
      const { rescode, description } = await KVUserInfoPBModel.vmtgGrpmgrSetUserInfo({ nick });
      KVToast.show(rescode === 0 ? getLocale("Meeting_modify_success") : description);
      if (rescode !== 0) return;
      dialog.remove();
      onNamed();
    },
  });
}
