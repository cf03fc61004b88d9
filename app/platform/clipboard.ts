import { TabText } from "./storage/TabText";

let lastRead = "";
/** The app tried to replace this text, but the browser refused. */
let replaced: string | undefined;
/** What the user copied in the app itself. Nobody wants to join by the invitation that he is about to send. */
const own = new TabText("copied");

export const clipboard = {
  /**
   * The text, or "" if there is none or the browser refuses. It asks the user for permission only if `mayAsk` agrees.
   */
  async read(mayAsk: () => Promise<boolean> = async () => false): Promise<string> {
    if (!(await isOpen(mayAsk))) return "";
    try {
      lastRead = await navigator.clipboard.readText();
    } catch {
      return "";
    }
    return lastRead === replaced || lastRead.replaceAll("\r", "") === own.text ? "" : lastRead;
  },

  /** Answers whether the text can be pasted elsewhere now. */
  async write(text: string): Promise<boolean> {
    try {
      await navigator.clipboard.writeText(text);
      replaced = undefined;
      own.text = text;
      return true;
    } catch {
      replaced = lastRead;
      return false;
    }
  },
};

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
