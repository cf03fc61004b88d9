/** The calling code of numbers that are written without one. */
export const homeCode = 86;

/**
 * Whether a number begins with "00" and its calling code. The user's country does not matter, even if people there dial
 * other digits before it. Mobile numbers of Tajikistan may begin with "00", too, but are shorter.
 */
export function hasCallingCode(digits: string): boolean {
  return /^00\d{8}/.test(digits);
}

/**
 * Whether a number that was typed after +86 begins like "0151 …". No Chinese mobile number has that 0, but without it, a
 * German one is the number of a stranger in China.
 */
export function isForeignMobile(digits: string): boolean {
  return /^01[3-9]\d{9}$/.test(digits);
}

/** A number as people can type it anywhere: with "+" and its calling code, unless it is a Chinese one. */
export function writtenNumber(callingCode: number, number: string): string {
  return number === "" || callingCode === homeCode || callingCode === 0 ? number : `+${callingCode}${number}`;
}
