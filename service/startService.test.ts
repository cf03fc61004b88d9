import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { defaults, randomKeys } from "./ground/settings";
import { startService } from "./startService";

test("a second service on one data folder changes nothing, and a killed one does not block the next", async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), "kestova-data-"));
  onTestFinished(() => rmSync(dataFolder, { recursive: true }));
  const origins = { appOrigin: "http://localhost:0", siteOrigin: "http://localhost:0" };
  const settings = { ...defaults, ...randomKeys(), ...origins, dataFolder };
  const start = () => startService({ settings, serveApp: () => () => {}, log: () => {} });

  const first = await start();
  const outbox = join(dataFolder, "outbox.jsonl");
  writeFileSync(outbox, "a code");
  await expect(start()).rejects.toThrow(`already running on ${first.appOrigin}`);
  expect(readFileSync(outbox, "utf8")).toBe("a code");

  const mark = join(dataFolder, "running.json");
  const left = readFileSync(mark);
  await first.stop();
  expect(existsSync(mark)).toBe(false);
  writeFileSync(mark, left);
  const next = await start();
  await next.stop();
});
