export const longestNickname = 15;

/** A sign that can be seen. U+2800 is a blank, too, although Unicode counts it among the symbols. */
const visible = /[^\s\p{Cc}\p{Cf}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** A name by which others can tell somebody. */
export function isNickname(text: string): boolean {
  return visible.test(text) && [...text].length <= longestNickname;
}
