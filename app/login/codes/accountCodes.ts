import { type Account, PortixAcctra, type UseType } from "../../bridges/PortixAcctra";
import { KVCountryManager } from "../../core/countries/KVCountryManager";
import { isEmail } from "../../core/isEmail";

/** Where accounts with a password have their phone numbers. */
const homeCode = "86";

/** An account goes by its e-mail address, or else by its phone number. */
export function accountOf(text: string): Account {
  return isEmail(text) ? text : { callCode: homeCode, phoneNum: text };
}

export async function sendCode(account: string, useType: UseType) {
  if (isEmail(account)) return PortixAcctra.getEmailVerifyCode({ email: account, useType });
  const country = await KVCountryManager.getCountryCode()
    .then(KVCountryManager.countryModel)
    // The list of countries may not load.
    .catch(() => undefined);
  return PortixAcctra.getSmsByUseType({
    callingCode: country?.phoneCode.slice(1) ?? homeCode,
    phoneNum: account,
    useType,
  });
}

export function checkCode(account: string, verifyCode: string, useType: UseType) {
  return isEmail(account)
    ? PortixAcctra.verifyEmailCode({ email: account, verifyCode, useType })
    : PortixAcctra.verifySmsCode({ callingCode: homeCode, phoneNum: account, verifyCode, useType });
}
