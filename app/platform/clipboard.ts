import { TabText } from "./storage/TabText";

let lastRead = "";
/** The app tried to replace this text, but the browser refused. */
let replaced: string | undefined;
/** `markOf` what the user last copied in this tab. Nobody wants to join by an invitation that he is about to send. */
const own = new TabText("copied");

// By keyboard or menu, such as a number that he has marked.
globalThis.document?.addEventListener("copy", () => {
  const text = String(getSelection());
  if (text) own.text = markOf(text);
});

export const clipboard = {
  /**
   * The text, or "" if there is none, the user copied it in this tab, or the browser refuses. It asks the user for
   * permission only if `mayAsk` agrees.
   */
  async read(mayAsk: () => Promise<boolean> = async () => false): Promise<string> {
    if (!(await isOpen(mayAsk))) return "";
    try {
      lastRead = await navigator.clipboard.readText();
    } catch {
      return "";
    }
    return lastRead === replaced || markOf(lastRead) === own.text ? "" : lastRead;
  },

  /** Answers whether the text can be pasted elsewhere now. */
  async write(text: string): Promise<boolean> {
    try {
      await navigator.clipboard.writeText(text);
      replaced = undefined;
      own.text = markOf(text);
      return true;
    } catch {
      replaced = lastRead;
      return false;
    }
  },
};

/**
 * A number by which the app recognises a text. The text itself is not stored, as invitations contain passwords. White
 * space does not count: some systems change it.
 */
function markOf(text: string): string {
  let mark = 0;
  for (const sign of text.replaceAll(/\s/g, "")) mark = (Math.imul(mark, 31) + (sign.codePointAt(0) ?? 0)) | 0;
  return String(mark);
}

/** Browsers without this permission want a tap for each read. Without the focus, nobody would see the question. */
async function isOpen(mayAsk: () => Promise<boolean>): Promise<boolean> {
  if (!navigator.clipboard || !document.hasFocus()) return false;
  try {
    const { state } = await navigator.permissions.query({ name: "clipboard-read" as PermissionName });
    return state === "granted" || (state === "prompt" && (await mayAsk()));
  } catch {
    return false;
  }
}
