import { isValidPhoneNumber, parsePhoneNumberFromString } from "libphonenumber-js/max";
import { hasCallingCode, homeCode, isForeignMobile } from "../../protocol/phoneNumber";
import type { AccountKey } from "../store/accounts";

/** Reads an account name: an e-mail address, "00" or "+" with calling code and number, or a number alone. */
export function accountKey(account: string): AccountKey | undefined {
  if (account.includes("@")) return emailKey(account.trim());
  const number = digitsOf(account);
  return internationalKey(number.startsWith("00") ? number.slice(2) : homeCode + number);
}

/** Reads an account name from the operator. If it is wrong, the error says what to correct. */
export function checkedKey(written: string): AccountKey {
  const key = savedKey(written);
  if ("uac" in key && !isRealNumber(key))
    throw new Error(`"${written}" is not a valid phone number. Numbers from outside China begin with "+"`);
  return key;
}

/** The same for an account that may have a number that does not exist: such numbers were saved once. */
export function savedKey(written: string): AccountKey {
  const key = accountKey(written);
  if (!key) throw new Error(`"${written}" is neither a phone number nor an e-mail address`);
  if ("uac" in key && lacksCallingCode(written))
    throw new Error(`"${written}" begins with 0. Write it with "+" and its calling code`);
  return key;
}

export function isRealNumber({ uac, mobile }: { uac: number; mobile: string }): boolean {
  return isValidPhoneNumber(`+${uac}${mobile}`);
}

/** A mobile number with its calling code twice is too long for any other number. A landline number may not be. */
export function isMobileNumber(key: AccountKey): boolean {
  return "uac" in key && parsePhoneNumberFromString(`+${key.uac}${key.mobile}`)?.getType() === "MOBILE";
}

/** Without its 0, a mobile number from Germany or Japan can be a Chinese one. */
export function lacksCallingCode(written: string): boolean {
  return /^0[1-9]/.test(digitsOf(written));
}

export function phoneKey(callingCode: string, number: string): AccountKey | undefined {
  if (!/^\d{1,4}$/.test(callingCode)) return undefined;
  const digits = digitsOf(number);
  if (Number(callingCode) === homeCode && isForeignMobile(digits)) return undefined;
  return accountKey(hasCallingCode(digits) ? number : `00${callingCode}${number}`);
}

/** Whether it is the same number with the home calling code, which the app adds for accounts with a password. */
export function isHomeNumber(callingCode: string, number: string): boolean {
  const [asked, home] = [phoneKey(callingCode, number), phoneKey(String(homeCode), number)];
  return asked !== undefined && home !== undefined && keyText(asked) === keyText(home);
}

/** Users type signs between the digits, and may type "+" or "00" and another calling code after the selected one. */
function digitsOf(written: string): string {
  // On a very long text of accents, `normalize` would take minutes.
  if (written.length > 100) return "";
  const number = written.normalize("NFKC").replaceAll(/[\s()./\p{Pd}\p{Cf}]/gu, "");
  return number.replace(/^.*\+/s, "00").replace(/^0086(?=00)/, "");
}

function internationalKey(digits: string): AccountKey | undefined {
  const written = /^\d{5,18}$/.test(digits) ? parsePhoneNumberFromString(`+${digits}`) : undefined;
  if (!written) return undefined;
  const { countryCallingCode, nationalNumber } = written;
  // A copied number may have its calling code twice. With it, German mobile numbers look like landlines of a town.
  const rest = parsePhoneNumberFromString(`+${nationalNumber}`);
  const isMobile = rest?.countryCallingCode === countryCallingCode && rest.getType() === "MOBILE";
  const phone =
    isMobile && written.getType() === "FIXED_LINE"
      ? rest
      : parsePhoneNumberFromString(nationalNumber, { defaultCallingCode: countryCallingCode });
  return { uac: Number(countryCallingCode), mobile: phone?.nationalNumber ?? nationalNumber };
}

export function emailKey(email: string): AccountKey | undefined {
  // The length comes first: on a very long text the pattern would take minutes.
  return email.length <= 254 && /^[^\s@]{1,64}@[^\s@]+\.[^\s@]+$/.test(email)
    ? { email: email.toLowerCase() }
    : undefined;
}

/** One text for each account. Codes are stored by it, and the outbox uses it. */
export function keyText(key: AccountKey): string {
  return "email" in key ? key.email : `00${key.uac}${key.mobile}`;
}
