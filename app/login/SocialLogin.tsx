import { PortixAcctra, PortixThirdPartyPlatform } from "../bridges/PortixAcctra";
import { KVSyncWeixinInfoDialog } from "../components/readyDialogs/KVSyncWeixinInfoDialog";
import { openWebPage } from "../components/web/KVWebView";
import type { BindPhoneModel } from "../components/web/pageMessages";
import { mayAct } from "../core/ClickUtil";
import { KVToast } from "../core/KVToast";
import { unawaited } from "../core/log/KVLogger";
import type { LoginType } from "../core/reports/KVLoginReport";
import { getLocale, KVLocale } from "../core/texts/KVLocale";
import { KVUserInfoPBModel } from "../session/KVUserInfoPBModel";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";
import { KVLoginUtil } from "./KVLoginUtil";

/** The account needs a phone number first. The answer's message is the address of the page for that. */
const needsPhone = -16;

type Social = "wechat" | "apple";
const loginTypes: Record<Social, LoginType> = { wechat: "3", apple: "4" };

/** Signs in with the user's account on another platform. */
export async function socialLogin(social: Social): Promise<void> {
  if (!mayAct({ offline: "Sign_bad_network" })) return;
  const extInfo = JSON.stringify({ bind_mobile: "true" });
  const answer = await KVToast.whileWaiting(
    PortixAcctra.thirdLogin({ platform: PortixThirdPartyPlatform[social], extInfo }),
  );
  if (answer.code === needsPhone) bindPhone(social, answer.message);
  else await KVLoginUtil.finish(loginTypes[social], answer);
}

function bindPhone(social: Social, address: string): void {
  const page = openWebPage({
    url: `${address}&lang=${KVLocale.of().languageCode}`,
    backPressCallBack: () => KVToast.show(getLocale("User_exit_bind_login_again")),
    async bindPhoneCallBack(bound) {
      const { uid = "", credit = "" } = bound;
      const answer = await KVToast.whileWaiting(PortixAcctra.creditLogin({ uid, credit }));
      if (!page.isOpen) {
        // The user has closed the page meanwhile, so he does not want to be signed in.
        if (answer.data) UserModel.userModelStore.logout();
        return;
      }
      const user = await KVLoginUtil.enter(answer);
      if (user && social === "wechat") takeProfile(bound);
    },
  });
}

/** Takes name and picture from WeChat for a new account. The owner of an older account is asked first. */
function takeProfile({
  user_status,
  thirdData: { nickname: nickName = "", avatar: headerUrl = "" } = {},
}: BindPhoneModel) {
  const { nick, headUrl } = UserInfo.userInfo;
  if ((!nickName || nickName === nick) && (!headerUrl || headerUrl === headUrl)) return;
  const save = async ({ headerUrl = "", nickName = "" }) =>
    (await KVUserInfoPBModel.vmtgGrpmgrSetUserInfo({ headUrl: headerUrl, nick: nickName })).rescode === 0;
  if (user_status === "0") unawaited(save({ headerUrl, nickName }), "LoginWXImp");
  else KVSyncWeixinInfoDialog.showSyncWeixinInfoDialog({ headerUrl, nickName, save });
}
