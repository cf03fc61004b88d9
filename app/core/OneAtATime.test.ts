import { expect, test } from "vitest";
import { OneAtATime } from "./OneAtATime";

test("a second tap is ignored, and after a failure the user can try again", async () => {
  const sending = new OneAtATime();
  const failing = sending.run(() => Promise.reject(new Error("No network")));
  expect(await sending.run(async () => "second tap")).toBeUndefined();
  await expect(failing).rejects.toThrow("No network");
  expect(await sending.run(async () => "next try")).toBe("next try");
});
