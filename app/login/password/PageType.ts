import { UseType } from "../../bridges/PortixAcctra";
import type { TextKey } from "../../core/texts/KVLocaleEn";

/** The purpose of the three password pages, which ask for the account, the code and the new password. */
interface Purpose {
  title: TextKey;
  /** The purpose of the code. */
  useType: UseType;
  /** The title of the last page. */
  setTitle: TextKey;
  /** Creates a new account with that password. */
  registers?: true;
}

const change = { useType: UseType.modifyPassword, title: "Init_user_psd", setTitle: "Setting_your_new_psd" } as const;

export const PageType = {
  /** For users who have forgotten their password. */
  PAGE_FIND_PASSWORD: { ...change, useType: UseType.findPassword, title: "Find_user_psd" },
  /** For signed-in users. */
  PAGE_MODIFY_PASSWORD: change,
  PAGE_REGISTER: { ...change, setTitle: "Setting_your_psd", registers: true },
} satisfies Record<string, Purpose>;
export type PageType = Purpose;
