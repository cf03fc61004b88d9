import { tryLater } from "../../protocol/tryLater";
import type { PortixAcctraUser } from "../bridges/PortixAcctra";
import type { Answer } from "../bridges/wire/answers";
import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import { KVRouter } from "../core/navigation/KVRouter";
import { loadLate } from "../core/navigation/loadLate";
import { KVLoginReport, type LoginType } from "../core/reports/KVLoginReport";
import { KVMetricsReporter } from "../core/reports/KVMetricsReporter";
import { getLocale } from "../core/texts/KVLocale";
import type { TextKey } from "../core/texts/KVLocaleEn";
import { keptLink } from "../session/keptLink";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";

/** Error texts for a code that was not sent or not accepted. */
const codeTexts: Record<number, TextKey> = {
  [-1]: "Internet_is_not_work",
  4: "This_user_does_not_exist",
  5: "This_mailbox_is_registered",
  6: "Get_verification_code_too_long",
  8: "Failed_to_change_psd_and_reset_psd",
  54: "Incorrect_verification_code",
  56: "Get_verification_code_too_long",
  [tryLater]: "Server_Try_Later",
};

/** Error texts for a failed sign-in. */
const signInTexts: Record<number, TextKey> = {
  2: "Wrong_password",
  3: "Account_does_not_exist",
  6: "Please_contact_customer_service",
  7: "Incorrect_username_or_password",
  11: "Sms_verification_code_error",
  12: "Sms_verification_code_expired",
  13: "Secondary_verification_code_error",
  14: "Second_verification_code_has_expired",
  [-14]: "Please_contact_customer_service",
  400002: "Incorrect_username_or_password",
  400003: "Incorrect_username_or_password",
  400007: "Incorrect_username_or_password",
  400011: "Account_code_entered_incorrectly",
  [tryLater]: "Server_Try_Later",
};

const nameQuestion = () => import("./signIn/askForName");

export const KVLoginUtil = {
  getVerifyCodeTip: (code: number) => getLocale(codeTexts[code] ?? "Sms_fail_to_send"),
  getLoginTipByCode: (code: number) => getLocale(signInTexts[code] ?? "Failed_to_Login"),

  /** Asks for the storage permission. Returns true if it is refused: then the user has been told. */
  needPermission: async () => !(await SDKInitialize.initLaunch()),

  /** Reports the result of a sign-in and completes it. */
  async finish(type: LoginType, answer: Answer<PortixAcctraUser>): Promise<PortixAcctraUser | undefined> {
    const { code, message, data: user } = answer;
    KVLogger.logInfo(`Sign-in of type ${type}: ${code} , msg : ${message}`, "TLogin");
    KVLoginReport.reportLoginCallbackClick(type, user ? "1" : "2", code);
    // Only our own sign-ins are measured, not those of other platforms.
    if (type === "1" || type === "2") KVMetricsReporter.reportLoginResult(code);
    return KVLoginUtil.enter(answer);
  },

  /** Completes every sign-in: opens the home tabs, or shows the error. Returns the user if it succeeded. */
  async enter({ code, data: user }: Answer<PortixAcctraUser>): Promise<PortixAcctraUser | undefined> {
    if (!user) {
      KVToast.show(KVLoginUtil.getLoginTipByCode(code));
      return undefined;
    }
    // A new user must enter his name first, so no room may open yet.
    await UserModel.userModelStore.loginSuccess(user, { needDoJumpRoom: !user.isNewUser });
    KVRouter.popToRoot();
    // At the bottom, to leave the name dialog for new users visible.
    KVToast.show(getLocale("Login_success_tips"), { gravity: 0 });
    if (user.isNewUser) void KVLoginUtil.askNewUser();
    return user;
  },

  /** Asks a new user for his name, then opens the meeting whose link he followed. */
  async askNewUser(): Promise<void> {
    const name = await loadLate(nameQuestion);
    if (name) {
      name.askForName(keptLink.doJumpRoomIfHasMeetingUrl);
      return;
    }
    // The dialog could not be loaded, so the next sign-in asks him.
    UserInfo.userInfo.isNew = false;
    keptLink.doJumpRoomIfHasMeetingUrl();
  },
};
