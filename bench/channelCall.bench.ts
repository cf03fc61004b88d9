/*
 * Compares a call over the app's method channel with a message echoed by a plain WebSocket server.
 * The test starts the service, the echo server and a browser, and both kinds of call are timed
 * inside one page. Its rounds come back to Node, where their medians are reported.
 */
import type { AddressInfo } from "node:net";
import { test } from "vitest";
import { WebSocketServer } from "ws";
import { newPerson, openBrowser } from "../e2e/support/browser";
import { startTestService } from "../e2e/support/testService";
import { middle, report } from "./measure";

test("a channel call to the service and back, against a bare echo", async () => {
  const service = await startTestService();
  // Port 0 lets the system pick a free port, which is read from `echo.address()` further down and
  // passed into the page.
  const echo = new WebSocketServer({ port: 0, host: "localhost" });
  echo.on("connection", (socket) => socket.on("message", (data) => socket.send(String(data))));
  const browser = await openBrowser();
  try {
    const page = await newPerson(browser, `${service.appOrigin}/e2e/pages/channels.html`);
    const rounds = await page.evaluate(
      async (port) => {
        // Its answer is as short as the echo.
        const request = { mFunctionName: "vmtgGrpmgrCheckSensitiveWord", mRequestData: new Uint8Array() };
        const channel = window.channels.methodChannel("portix_service");
        const socket = new WebSocket(`ws://localhost:${port}`);
        await new Promise((resolve) => socket.addEventListener("open", resolve));
        // The bare message carries the same method name and request as the real call. An empty
        // `Uint8Array` becomes `{}` in JSON, so the text stays short.
        const text = JSON.stringify({ id: 1, ch: "portix_service", m: "sendRequestWithParameters", a: request });
        const bare = () =>
          new Promise((resolve) => {
            // Replacing the handler for each message works because the next one is sent only after
            // the answer to the last has arrived.
            socket.onmessage = resolve;
            socket.send(text);
          });
        const time = async (call: () => Promise<unknown>) => {
          const start = performance.now();
          for (let made = 0; made < 1000; made += 1) await call();
          return (performance.now() - start) / 1000;
        };
        const call = () => channel.invoke("sendRequestWithParameters", request);
        const rounds: { ours: number; baseline: number }[] = [];
        // The properties are evaluated in order, so the 1000 channel calls are finished before the
        // echo's turn begins.
        for (let round = 0; round < 6; round += 1) rounds.push({ ours: await time(call), baseline: await time(bare) });
        // The first round is a warm-up.
        return rounds.slice(1);
      },
      (echo.address() as AddressInfo).port,
    );
    const [ours, baseline] = [rounds.map(({ ours }) => ours), rounds.map(({ baseline }) => baseline)];
    report("Channel call", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 2 });
  } finally {
    await browser.close();
    echo.close();
    await service.stop();
  }
});
