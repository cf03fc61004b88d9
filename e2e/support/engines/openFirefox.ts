import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type RawData, WebSocket } from "ws";
import { Program } from "./Program";
import { phoneSize, type RemoteWindow } from "./RemoteWindow";

/** A fake camera and microphone, no questions about them, and no moving pages. */
const preferences = {
  "media.navigator.streams.fake": true,
  "media.navigator.permission.disabled": true,
  "ui.prefersReducedMotion": 1,
};

/** Opens Firefox and controls it over WebDriver BiDi. */
export async function openFirefox(DISPLAY: string): Promise<RemoteWindow> {
  const profile = mkdtempSync(join(tmpdir(), "kestova-firefox-"));
  const lines = Object.entries(preferences).map(([name, value]) => `user_pref("${name}", ${value});\n`);
  writeFileSync(join(profile, "user.js"), lines.join(""));
  const args = ["--headless", "--remote-debugging-port=0", "--profile", profile];
  // Downloads go to a folder in the home folder.
  const firefox = new Program("firefox-esr", args, { DISPLAY, HOME: profile });
  const socket = new WebSocket(`${await firefox.prints(/BiDi listening on (ws:\S+)/)}/session`);
  await once(socket, "open");

  let calls = 0;
  const call = <Result>(method: string, params: object = {}) =>
    new Promise<Result>((resolve, reject) => {
      calls += 1;
      const id = calls;
      const hear = (data: RawData) => {
        const answer = JSON.parse(String(data));
        if (answer.id !== id) return;
        socket.off("message", hear);
        if (answer.type === "error") reject(new Error(`${method}: ${answer.message}`));
        else resolve(answer.result);
      };
      socket.on("message", hear);
      socket.send(JSON.stringify({ id, method, params }));
    });

  await call("session.new", { capabilities: {} });
  const { contexts } = await call<{ contexts: { context: string }[] }>("browsingContext.getTree");
  const context = contexts[0]?.context;
  await call("browsingContext.setViewport", { context, viewport: phoneSize });
  return {
    downloads: join(profile, "Downloads"),
    async go(url) {
      await call("browsingContext.navigate", { context, url, wait: "complete" });
    },
    async evaluate(expression) {
      const { result, exceptionDetails } = await call<Evaluated>("script.evaluate", {
        expression: `Promise.resolve(${expression}).then(JSON.stringify)`,
        target: { context },
        awaitPromise: true,
      });
      if (exceptionDetails) throw new Error(exceptionDetails.text);
      return JSON.parse(result.value);
    },
    async act(actions) {
      await call("input.performActions", { context, actions });
    },
    async close() {
      socket.close();
      await firefox.stop();
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

interface Evaluated {
  result: { value: string };
  exceptionDetails?: { text: string };
}
