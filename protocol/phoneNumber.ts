/** The calling code of numbers that are written without one. */
export const homeCode = 86;

/** A number as people can type it anywhere: with "+" and its calling code, unless it is a Chinese one. */
export function writtenNumber(callingCode: number, number: string): string {
  return number === "" || callingCode === homeCode || callingCode === 0 ? number : `+${callingCode}${number}`;
}
