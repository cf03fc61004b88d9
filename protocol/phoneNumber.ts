/** The calling code of numbers that are written without one. */
export const homeCode = 86;

/**
 * Whether a number begins with "00" and its calling code. The user's country does not matter, even if people there dial
 * other digits before it. Mobile numbers of Tajikistan may begin with "00", too, but are shorter.
 */
export function hasCallingCode(digits: string): boolean {
  return /^00\d{8}/.test(digits);
}

/** A number as people can type it anywhere: with "+" and its calling code, unless it is a Chinese one. */
export function writtenNumber(callingCode: number, number: string): string {
  return number === "" || callingCode === homeCode || callingCode === 0 ? number : `+${callingCode}${number}`;
}
