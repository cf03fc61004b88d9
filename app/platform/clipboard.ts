let asked = false;
let lastRead = "";
/** The app has replaced this text, but the browser did not let it. */
let replaced: string | undefined;

export const clipboard = {
  /** The text, or nothing where there is none or the browser gives none. */
  async read(): Promise<string> {
    if (!(await mayRead())) return "";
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

/** Some browsers ask the person. Without a tap, that may happen once. */
async function mayRead(): Promise<boolean> {
  if (!navigator.clipboard) return false;
  if (navigator.userActivation?.isActive) return true;
  const { state } = await navigator.permissions
    .query({ name: "clipboard-read" as PermissionName })
    .catch(() => ({ state: "prompt" }));
  if (state !== "prompt" || asked) return state === "granted";
  asked = true;
  return true;
}
