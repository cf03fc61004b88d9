import { homeCode } from "../../../protocol/phoneNumber";
import { type Account, PortixAcctra, type UseType } from "../../bridges/PortixAcctra";
import { KVCountryManager } from "../../core/countries/KVCountryManager";
import { isEmail } from "../../core/isEmail";
import { UserInfo } from "../../session/UserInfo";

/** The calling code for phone numbers of accounts with a password, unless they are typed with "+". */
const callCode = String(homeCode);

/** Reads a typed account: an e-mail address or a phone number. */
export function accountOf(text: string): Account {
  return isEmail(text) ? text : { callCode, phoneNum: text };
}

/** Adds the calling code if the user typed his own number without it: in China, that number may be a stranger's. */
export function withOwnCode(account: string): string {
  const { mobile, phone } = UserInfo.userInfo;
  const typed = account.replaceAll(/[^\w@+]/g, "").replace(/^0/, "");
  return mobile !== "" && typed === mobile ? phone : account;
}

export async function sendCode(account: string, useType: UseType) {
  if (isEmail(account)) return PortixAcctra.getEmailVerifyCode({ email: account, useType });
  const country = await KVCountryManager.getCountryCode()
    .then(KVCountryManager.countryModel)
    // If the list of countries cannot be loaded, the default calling code is used.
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
