import { homeCode } from "../../../protocol/phoneNumber";
import { type Account, PortixAcctra, type UseType } from "../../bridges/PortixAcctra";
import { KVCountryManager } from "../../core/countries/KVCountryManager";
import { isEmail } from "../../core/isEmail";
import { UserInfo } from "../../session/UserInfo";

/** Where accounts with a password have their phone numbers, unless they are written with "+". */
const callCode = String(homeCode);

/** An account goes by its e-mail address, or else by its phone number. */
export function accountOf(text: string): Account {
  return isEmail(text) ? text : { callCode, phoneNum: text };
}

/** Whoever types his own number as people at home do, without its calling code, must not reach a stranger in China. */
export function withOwnCode(account: string): string {
  const { mobile, phone } = UserInfo.userInfo;
  const typed = account.replaceAll(/[^\w@+]/g, "").replace(/^0/, "");
  return mobile !== "" && typed === mobile ? phone : account;
}

export async function sendCode(account: string, useType: UseType) {
  if (isEmail(account)) return PortixAcctra.getEmailVerifyCode({ email: account, useType });
  const country = await KVCountryManager.getCountryCode()
    .then(KVCountryManager.countryModel)
    // The list of countries may not load.
    .catch(() => undefined);
  return PortixAcctra.getSmsByUseType({
    callingCode: country?.phoneCode.slice(1) ?? callCode,
    phoneNum: account,
    useType,
  });
}

export function checkCode(account: string, verifyCode: string, useType: UseType) {
  return isEmail(account)
    ? PortixAcctra.verifyEmailCode({ email: account, verifyCode, useType })
    : PortixAcctra.verifySmsCode({ callingCode: callCode, phoneNum: account, verifyCode, useType });
}
