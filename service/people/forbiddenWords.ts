import { readFileSync } from "node:fs";

/** Reads the forbidden words for names and chat lines: one a line, case is ignored. Without a file there are none. */
export function readForbiddenWords(file: string): (text: string) => boolean {
  const lines = file ? readFileSync(file, "utf8").split(/\r?\n/) : [];
  const words = lines.map((line) => line.trim().toLowerCase()).filter(Boolean);
  return (text) => {
    const searched = text.toLowerCase();
    return words.some((word) => searched.includes(word));
  };
}
