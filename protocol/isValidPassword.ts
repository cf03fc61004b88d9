export const shortestPassword = 8;
export const longestPassword = 20;

const allowed = new RegExp(`^[0-9a-zA-Z]{${shortestPassword},${longestPassword}}$`);

/** Letters and digits, with at least one of each. */
export function isValidPassword(text: string): boolean {
  return allowed.test(text) && /[0-9]/.test(text) && /[a-zA-Z]/.test(text);
}
