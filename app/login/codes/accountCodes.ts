import { homeCode } from "../../../protocol/phoneNumber";
import { type Account, PortixAcctra, type UseType } from "../../bridges/PortixAcctra";
import { KVCountryManager } from "../../core/countries/KVCountryManager";
import { isEmail } from "../../core/isEmail";
import { UserInfo } from "../../session/UserInfo";
import { userCountry } from "./userCountry";

/** The calling code for phone numbers of accounts with a password, unless they are typed with "+". */
const callCode = String(homeCode);

/** Reads a typed account: an e-mail address or a phone number. */
export function accountOf(text: string): Account {
  return isEmail(text) ? text : { callCode, phoneNum: text };
}

/**
 * Asks about the account that the user has typed. A number without a calling code may be his own, or else is first taken
 * for one of his country. Only if the answer is `unknown`, it is taken for a Chinese one, which may be a stranger's.
 */
export async function askAbout<Reply extends { code: number }>(
  text: string,
  unknown: number,
  ask: (account: string) => Promise<Reply>,
): Promise<{ account: string; answer: Reply }> {
  // Chinese keyboards also have wide digits.
  const typed = text.normalize("NFKC");
  const exact = isEmail(typed) || /^\W*(\+|00)/.test(typed) ? typed : ownNumber(typed);
  const { phoneCode } = (!exact && (await userCountry().catch(() => undefined))) || {};
  if (!phoneCode || phoneCode === `+${callCode}`) {
    const account = exact ?? typed;
    return { account, answer: await ask(account) };
  }
  const account = `${phoneCode} ${typed}`;
  const answer = await ask(account);
  // No Chinese mobile number begins with 0. Before it may be a bracket, or a hidden sign of a copied number.
  if (answer.code !== unknown || /^\W*0/.test(typed)) return { account, answer };
  const chinese = `+${callCode} ${typed}`;
  return { account: chinese, answer: await ask(chinese) };
}

/** The signed-in user's number, if he has typed it, with the calling code if it needs one. */
function ownNumber(typed: string): string | undefined {
  const { mobile, phone } = UserInfo.userInfo;
  return mobile !== "" && typed.replaceAll(/\D/g, "").replace(/^0/, "") === mobile ? phone : undefined;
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
