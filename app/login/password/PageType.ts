import { UseType } from "../../bridges/PortixAcctra";
import type { TextKey } from "../../core/texts/KVLocaleEn";

/** What the three pages of the password chain are there for: account, code, new password. */
interface Purpose {
  title: TextKey;
  /** What the code is for. */
  useType: UseType;
  /** Of the last page. */
  setTitle: TextKey;
  /** The account is made with that password. */
  registers?: true;
}

const change = { useType: UseType.modifyPassword, title: "Init_user_psd", setTitle: "Setting_your_new_psd" } as const;

export const PageType = {
  /** For whoever cannot sign in. */
  PAGE_FIND_PASSWORD: { ...change, useType: UseType.findPassword, title: "Find_user_psd" },
  /** For whoever is signed in. */
  PAGE_MODIFY_PASSWORD: change,
  PAGE_REGISTER: { ...change, setTitle: "Setting_your_psd", registers: true },
} satisfies Record<string, Purpose>;
export type PageType = Purpose;
