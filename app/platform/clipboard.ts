let lastRead = "";
/** The app has replaced this text, but the browser did not let it. */
let replaced: string | undefined;

export const clipboard = {
  /**
   * The text, or nothing where there is none or the browser gives none. Where the browser would first ask the person, it
   * does so only if `mayAsk` agrees.
   */
  async read(mayAsk: () => Promise<boolean> = async () => false): Promise<string> {
    if (!(await isOpen(mayAsk))) return "";
    try {
      lastRead = await navigator.clipboard.readText();
    } catch {
      return "";
    }
    return lastRead === replaced ? "" : lastRead;
  },

  /** Answers whether the text can be pasted elsewhere now. */
  async write(text: string): Promise<boolean> {
    try {
      await navigator.clipboard.writeText(text);
      replaced = undefined;
      return true;
    } catch {
      replaced = lastRead;
      return false;
    }
  },
};

/** Browsers that know no such permission want a tap for each look. Without the focus, nobody would see a question. */
async function isOpen(mayAsk: () => Promise<boolean>): Promise<boolean> {
  if (!navigator.clipboard || !document.hasFocus()) return false;
  try {
    const { state } = await navigator.permissions.query({ name: "clipboard-read" as PermissionName });
    return state === "granted" || (state === "prompt" && (await mayAsk()));
  } catch {
    return false;
  }
}
