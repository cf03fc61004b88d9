import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import { freePort } from "../../../service/ground/freePort";
import { patience } from "../patience";
import { Program } from "./Program";
import { phoneSize, type RemoteWindow } from "./RemoteWindow";

/**
 * Opens WebKit, the engine of all browsers on iPhones, with a fake camera and microphone. Debian's WebKit has no WebRTC,
 * so its user can be in a meeting, but sees and hears nobody else.
 */
export async function openWebKit(DISPLAY: string): Promise<RemoteWindow> {
  const port = await freePort();
  // Downloads go to the home folder.
  const home = mkdtempSync(join(tmpdir(), "kestova-webkit-"));
  // Without a graphics card the pages are drawn by the processor. One thread is enough.
  const webKit = new Program("WebKitWebDriver", [`--port=${port}`], { DISPLAY, HOME: home, LP_NUM_THREADS: "0" });

  const call = async <Value>(method: "GET" | "POST" | "DELETE", path: string, body?: object): Promise<Value> => {
    const signal = AbortSignal.timeout(patience);
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, { method, body: JSON.stringify(body), signal });
    const { value } = await answer.json();
    if (!answer.ok) throw new Error(`${path}: ${value.message}`);
    return value;
  };
  await vi.waitUntil(() => call("GET", "/status").catch(() => false), { timeout: patience });
  // Without WebGL the camera's picture is not smoothed, so its track is not replaced while it plays. On Linux, WebKit
  // sometimes freezes then.
  const fakeCamera = ["--enable-media-stream=true", "--enable-mock-capture-devices=true"];
  const args = ["--automation", ...fakeCamera, "--enable-webgl=false"];
  const { sessionId } = await call<{ sessionId: string }>("POST", "/session", {
    capabilities: { alwaysMatch: { "webkitgtk:browserOptions": { args } } },
  });
  const session = `/session/${sessionId}`;
  await call("POST", `${session}/window/rect`, phoneSize);
  return {
    downloads: home,
    go: (url) => call("POST", `${session}/url`, { url }),
    async evaluate(expression) {
      const script = `return Promise.resolve(${expression}).then(JSON.stringify)`;
      return JSON.parse(await call("POST", `${session}/execute/sync`, { script, args: [] }));
    },
    act: (actions) => call("POST", `${session}/actions`, { actions }),
    async close() {
      await call("DELETE", session);
      await webKit.stop();
      rmSync(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
