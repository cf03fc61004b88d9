/*
 * Checks the lookup of texts, the change of language and the two tables against each other. The
 * language is shared by the tests, so those that depend on English set it first.
 */
import { autorun } from "mobx";
import { expect, test, vi } from "vitest";
import { KVLogger } from "../log/KVLogger";
import { getLocale } from "./KVLocale";
import { KVLocaleEn, type TextKey } from "./KVLocaleEn";
import { KVLocaleManager } from "./KVLocaleManager";
import { KVLocaleZh } from "./KVLocaleZh";

test("a text on the screen follows the language", () => {
  const seen: string[] = [];
  // `autorun` runs at once, which gives the first Chinese text before any language is set. It runs
  // again only because `getLocale` reads observable state.
  const stop = autorun(() => seen.push(getLocale("Meeting_user", "7")));
  KVLocaleManager.localeManager.setLocale("en_US");
  KVLocaleManager.localeManager.setLocale("zh_TW");
  stop();
  expect(seen).toEqual(["用户7", "User7", "用户7"]);
});

test("the parameter is inserted, and ignored by texts without one", () => {
  KVLocaleManager.localeManager.setLocale("en_US");
  expect(getLocale("Address_Book_Invite_Member_Count", 3)).toBe(" Invited(3)");
  expect(getLocale("Cancel", 3)).toBe("Cancel");
});

test("both languages have every text, in the same order, except for the English unit for people", () => {
  // Arrays are compared in order, so a key that is moved in just one table fails here.
  expect(Object.keys(KVLocaleZh)).toEqual(Object.keys(KVLocaleEn));
  const empty = [KVLocaleEn, KVLocaleZh].flatMap((table) => Object.entries(table).filter(([, text]) => text === ""));
  expect(empty).toEqual([["Meeting_man", ""]]);
});

test("an unknown key gives an empty text and is logged", () => {
  const log = vi.spyOn(KVLogger, "logError");
  // The cast is needed because `TextKey` does not admit an unknown key.
  expect(getLocale("sign_tab_Meeting" as TextKey)).toBe("");
  expect(log).toHaveBeenCalledExactlyOnceWith("需要支持多语言 key:sign_tab_Meeting");
});
