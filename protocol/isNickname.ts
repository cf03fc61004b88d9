export const longestNickname = 15;

/** A visible character. U+2800 is blank, too, although Unicode counts it as a symbol. */
const visible = /[^\s\p{Cc}\p{Cf}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** In UTF-16 units. Companies may give longer names than users can type. */
export const longestName = 64;

/** Whether others can see and read the name. */
export function isReadableName(text: string): boolean {
  return visible.test(text) && text.length <= longestName;
}

/** Whether a user may give himself this name. If his name is longer already, he may keep or shorten it. */
export function isNickname(text: string, before = ""): boolean {
  return isReadableName(text) && [...text].length <= Math.max(longestNickname, [...before].length);
}

/** The name of a new account, until its user gives himself another one. */
export const firstNickname = (uid: string) => `User ${uid}`;
