import type { Locator, Page } from "playwright-core";
import { expect } from "vitest";
import { codeFor } from "../../service/testing/codeFor";
import type { ServiceOnOwnData } from "../../service/testing/startOnOwnData";
import { takesTouch } from "./finger";

/** Presses the button with exactly this name, as a user would. */
export async function press(page: Page | Locator, name: string): Promise<void> {
  await takesTouch("page" in page ? page.page() : page);
  await page.getByRole("button", { name, exact: true }).click();
}

/** From the first page to the home tabs, by phone number and code. Only new users are asked for a name. */
export async function signIn(page: Page, service: ServiceOnOwnData, phone: string, newName?: string): Promise<void> {
  await press(page, "Agree");
  await press(page, "Log In");
  await page.getByLabel("Enter phone number").fill(phone);
  await press(page, "Get code");
  const to = phone.startsWith("+") ? phone.replace("+", "00") : `0086${phone}`;
  const sent = () => codeFor(service.dataFolder, to);
  await expect.poll(sent).toBeTruthy();
  await page.getByLabel("Enter code").fill(sent() as string);
  await page.getByRole("tabpanel", { name: "SMS login" }).getByRole("button", { name: "Log In" }).click();
  if (newName !== undefined) {
    await page.getByRole("textbox", { name: "Enter Screen Name" }).fill(newName);
    await press(page, "Confirm");
  }
  await page.getByRole("heading", { name: "Meeting", exact: true }).waitFor();
}
