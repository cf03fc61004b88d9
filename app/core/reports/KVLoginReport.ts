import { LocalStorage } from "../preferences/LocalStorage";
import { event, Unchanged } from "./KVReporter";

/** "1" an account with an e-mail address, "2" a phone number, "3" WeChat, "4" Apple. */
export type LoginType = "1" | "2" | "3" | "4";

const lastLoginType = "reportLoginCallbackClick_SaveLoginType";

export const KVLoginReport = {
  reportNewLoginPageShown: event("10601/0001"),
  reportNewFastLoginbuttonClick: event("10601/0003"),
  /** Page "1" is the one for accounts, "2" the one for phone numbers. */
  reportLoginPageShow: event("10101/0001", (page: "1" | "2", extra: string) => ({ key4: page, key5: extra })),
  reportLoginButtonClick: event("10101/0003", (type: LoginType, page: "1" | "2") => ({ key4: page, key1: type })),
  /** 1 the login button, 2 WeChat, 3 Apple. */
  reportNewLoginbuttonClick: event("10601/0002", (button: 1 | 2 | 3) => ({ key1: new Unchanged(button) })),

  /** An automatic sign-in has no type and is reported with the last one. Result "1" is a success. */
  reportLoginCallbackClick: event(
    "10101/0004",
    async (loginType: LoginType | "", result: "1" | "2", code: number | null = null) => {
      const type = loginType || (await LocalStorage.get(lastLoginType)) || "2";
      await LocalStorage.set(lastLoginType, type);
      return { key1: type, key2: result, key3: result === "1" ? undefined : code };
    },
  ),
};
