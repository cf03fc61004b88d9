/** From 8 to 20 letters and digits, with at least one of each. */
export function isValidPassword(text: string): boolean {
  return /^(?=.*[0-9])(?=.*[a-zA-Z])[0-9a-zA-Z]{8,20}$/.test(text);
}
