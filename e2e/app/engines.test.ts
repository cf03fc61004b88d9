import { afterAll, beforeAll, expect, test } from "vitest";
import { codeFor } from "../../service/testing/codeFor";
import type { ServiceOnOwnData } from "../../service/testing/startOnOwnData";
import { openFirefox } from "../support/engines/openFirefox";
import { openWebKit } from "../support/engines/openWebKit";
import { Visitor } from "../support/engines/Visitor";
import { findProgram } from "../support/findProgram";
import { startTestService } from "../support/testService";

let service: ServiceOnOwnData;
beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service?.stop());

test.for([
  ["Firefox", "13800000001", openFirefox, ["firefox-esr"]],
  ["WebKit", "13800000002", openWebKit, ["WebKitWebDriver", "Xvfb"]],
] as const)("in %s a meeting is planned, found and entered by its link", async (facts, { onTestFinished, skip }) => {
  const [engine, phone, open, programs] = facts;
  const missing = programs.filter((program) => !findProgram(program));
  skip(missing.length > 0, `not installed: ${missing.join(", ")}`);
  const window = await open();
  onTestFinished(() => window.close());
  const visitor = new Visitor(window);

  await window.go(service.appOrigin);
  await visitor.press("Agree");
  await visitor.press("Log In");
  await visitor.press("Enter phone number");
  await visitor.type(phone);
  await visitor.press("Get code");
  const sent = () => codeFor(service.dataFolder, `0086${phone}`);
  await expect.poll(sent).toBeTruthy();
  await visitor.press("Enter code");
  await visitor.type(sent() as string);
  await visitor.press("Log In");
  await visitor.press("Confirm");

  await visitor.press("Initiate Meeting");
  await visitor.press("Enter topic");
  await visitor.type(engine);
  await visitor.press("Start time");
  await visitor.press("hour");
  await visitor.type(endKey);
  await visitor.press("Confirm");
  // Now the wheel opens with many rows above the chosen one.
  await visitor.press("Start time");
  await visitor.press("Confirm");
  await visitor.press("Initiate meeting");
  await visitor.sees(/23:\d\d - /);

  const [meeting] = service.store.rows<{ number: number }>("SELECT number FROM meetings WHERE title = ?", engine);
  await window.go(`${service.appOrigin}/?meetingid=${meeting?.number}`);
  for (const name of ["Camera On", "Camera Off", "Camera On"]) await visitor.press(name);
  await visitor.waitFor("moving picture", () => window.evaluate(`(${showsMovingPicture})()`));
});

/** WebDriver's code for this key. */
const endKey = "\uE010";

/** Runs in the page. */
async function showsMovingPicture(): Promise<boolean> {
  const video = [...document.querySelectorAll("video")].find((one) => getComputedStyle(one).visibility === "visible");
  const look = () => {
    const canvas = document.createElement("canvas");
    if (video) canvas.getContext("2d")?.drawImage(video, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL();
  };
  const before = look();
  await new Promise((resolve) => setTimeout(resolve, 300));
  return look() !== before;
}
