import { expect, test } from "vitest";
import { HomeTab } from "./HomeTab";

test("a refresh while the page is still loading is not lost", async () => {
  const asked: string[] = [];
  const load = async () => () => null;
  const refresh = async () => asked.push("contents");
  const tab = new HomeTab("meeting", { label: "sign_tab_meeting", load, refresh });
  await Promise.all([tab.load(), tab.bringUpToDate()]);
  expect(asked).toEqual(["contents"]);
});
