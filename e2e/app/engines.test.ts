import { once } from "node:events";
import { existsSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { afterAll, beforeAll, expect, inject, test } from "vitest";
import { serveBuiltApp } from "../../service/serveBuiltApp";
import { codeFor } from "../../service/testing/codeFor";
import type { ServiceOnOwnData } from "../../service/testing/startOnOwnData";
import { openFirefox } from "../support/engines/openFirefox";
import { openScreen } from "../support/engines/openScreen";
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
  ["Firefox", "13800000001", openFirefox, ["firefox-esr", "Xvfb"]],
  ["WebKit", "13800000002", openWebKit, ["WebKitWebDriver", "Xvfb"]],
] as const)("in %s a meeting is planned, found and entered by its link", async (facts, { onTestFinished, skip }) => {
  const [engine, phone, open, programs] = facts;
  const missing = programs.filter((program) => !findProgram(program));
  skip(missing.length > 0, `not installed: ${missing.join(", ")}`);
  const screen = await openScreen();
  onTestFinished(() => screen.close());
  const window = await open(screen.display);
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
  // While a download begins, WebKit may lose the page that it is asked to open.
  const calendarFile = join(window.downloads, `${meeting?.number}.ics`);
  await visitor.waitFor("calendar file", async () => existsSync(calendarFile));
  await window.go(`${service.appOrigin}/?meetingid=${meeting?.number}`);
  for (const name of ["Camera On", "Camera Off", "Camera On"]) await visitor.press(name);
  const moves = () => window.evaluate(`(${showsNewFrames})()`);
  await visitor.waitFor("moving picture", moves);
  // Meanwhile Firefox replaces the camera's picture by the smoothed one, and on a slow machine it changes back.
  await wait(5_000);
  await visitor.waitFor("picture that still moves", moves);
});

test("in WebKit a reload opens the app after its scripts did not arrive", async ({ onTestFinished, skip }) => {
  skip(!findProgram("WebKitWebDriver") || !findProgram("Xvfb"), "not installed");
  const serve = serveBuiltApp(inject("builtPages"))({ appOrigin: "", siteOrigin: "" });
  let isLineBad = true;
  const server = createServer((request, response) => {
    if (isLineBad && request.url?.endsWith(".js")) response.writeHead(503).end();
    else serve(request, response);
  }).listen(0);
  onTestFinished(() => void server.close());
  await once(server, "listening");
  const screen = await openScreen();
  onTestFinished(() => screen.close());
  const window = await openWebKit(screen.display);
  onTestFinished(() => window.close());

  await window.go(`http://localhost:${(server.address() as AddressInfo).port}`);
  isLineBad = false;
  await window.evaluate("location.reload()");
  await new Visitor(window).press("Agree");
});

/** WebDriver's code for this key. */
const endKey = "\uE010";

/**
 * Runs in the page. It does not draw the video into a canvas to compare the frames: on a busy machine WebKit gives up
 * after 200 ms and leaves the canvas empty.
 */
async function showsNewFrames(): Promise<boolean> {
  const video = [...document.querySelectorAll("video")].find((one) => getComputedStyle(one).visibility === "visible");
  if (!video) return false;
  return new Promise((resolve) => {
    // The first call may report the frame that is already there.
    video.requestVideoFrameCallback(() => video.requestVideoFrameCallback(() => resolve(true)));
    setTimeout(resolve, 5_000, false);
  });
}
