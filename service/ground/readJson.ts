import { readFileSync } from "node:fs";

/** Reads a file that people write by hand. The error says in which line a mistake is. */
export function readJson(file: string) {
  try {
    // Some editors put an invisible mark at the beginning.
    return parse(readFileSync(file, "utf8").replace(/^\uFEFF/, ""));
  } catch (error) {
    throw new Error(`The file ${file} cannot be read: ${(error as Error).message}`);
  }
}

function parse(text: string) {
  try {
    return JSON.parse(text);
  } catch (error) {
    const { message } = error as Error;
    // Errors contain either the position of the mistake or the text around it.
    const [, position, around] = /position (\d+)|\.\.\."(.+?)"(?:\.\.\.)? is not valid/s.exec(message) ?? [];
    const before = around ? text.split(around, 1)[0] : text.slice(0, Number(position ?? 0));
    throw before ? new Error(`line ${before.split("\n").length}: ${message}`) : error;
  }
}
