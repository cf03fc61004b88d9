import type { Page } from "playwright-core";
import { press } from "./signIn";

/** Waits for the user's name on the last home tab, which leads to his account. */
export const seeProfile = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).waitFor();

/** Starts from the last home tab. */
export async function signOut(page: Page, name: string | RegExp): Promise<void> {
  await page.getByRole("button", { name, exact: true }).click();
  await press(page, "Log Out");
  await press(page, "Leave");
}
