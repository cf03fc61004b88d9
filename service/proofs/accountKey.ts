import { parsePhoneNumberFromString } from "libphonenumber-js/min";
import type { AccountKey } from "../store/accounts";

/** Numbers without a calling code are Chinese. */
const homeCode = "86";

/** Reads an account name: an e-mail address, "00" with calling code and number, or a number alone. */
export function accountKey(account: string): AccountKey | undefined {
  if (account.includes("@")) return emailKey(account);
  return account.startsWith("00") ? internationalKey(account.slice(2)) : phoneKey(homeCode, account);
}

export function phoneKey(callingCode: string, number: string): AccountKey | undefined {
  return /^\d{1,4}$/.test(callingCode) ? internationalKey(callingCode + number) : undefined;
}

function internationalKey(digits: string): AccountKey | undefined {
  const written = /^\d{5,18}$/.test(digits) ? parsePhoneNumberFromString(`+${digits}`) : undefined;
  if (!written) return undefined;
  // Whoever copies his number may have its calling code twice.
  const { countryCallingCode, nationalNumber } = written;
  const phone = parsePhoneNumberFromString(nationalNumber, { defaultCallingCode: countryCallingCode });
  return { uac: Number(countryCallingCode), mobile: phone?.nationalNumber ?? nationalNumber };
}

export function emailKey(email: string): AccountKey | undefined {
  // The length comes first: on a very long text the pattern would take minutes.
  return email.length <= 254 && /^[^\s@]{1,64}@[^\s@]+\.[^\s@]+$/.test(email)
    ? { email: email.toLowerCase() }
    : undefined;
}

/** One text for each account, as codes are kept under it and the outbox names it. */
export function keyText(key: AccountKey): string {
  return "email" in key ? key.email : `00${key.uac}${key.mobile}`;
}
