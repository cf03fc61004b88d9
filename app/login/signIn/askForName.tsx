import { KVDialogUtils } from "../../components/readyDialogs/KVDialogUtils";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { UserInfo } from "../../session/UserInfo";

/** Asks a new user for his name. The dialog closes when the server has accepted one. */
export function askForName(onNamed: () => void): void {
  KVDialogUtils.showModifyNick({
    defaultName: UserInfo.userInfo.nick,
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
