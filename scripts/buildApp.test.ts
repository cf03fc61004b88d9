import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { beforeEach, expect, test, vi } from "vitest";
import { writeFirstSettings } from "../service/ground/settings";
import { buildApp } from "./buildApp";
import { dropOldFiles } from "./dropOldFiles";

vi.mock("vite", () => ({ build: vi.fn() }));

beforeEach(() => {
  const [home, folder] = [process.cwd(), mkdtempSync(join(tmpdir(), "kestova-build-"))];
  process.chdir(folder);
  // The browser tests, which may run at the same time, set it for all.
  vi.stubEnv("KESTOVA_SETTINGS", "settings.json");
  return () => {
    vi.unstubAllEnvs();
    process.chdir(home);
    rmSync(folder, { recursive: true });
  };
});

test("the app is built again only after a change, or if its last build was interrupted", async () => {
  for (const folder of ["app/core", "host", "protocol", "scripts", "web", "node_modules", "dist"])
    mkdirSync(folder, { recursive: true });
  writeFileSync("package.json", '{ "scripts": { "generate": "exit 0" } }');
  writeFirstSettings("settings.json");
  const builds = async () => {
    vi.mocked(build).mockClear();
    await buildApp("dist");
    return vi.mocked(build).mock.calls.length;
  };
  expect(await builds()).toBe(1);
  expect(await builds()).toBe(0);
  for (const changed of ["app/core/new.ts", "node_modules/.package-lock.json", "index.html"]) {
    writeFileSync(changed, "new");
    expect(await builds(), changed).toBe(1);
  }
  rmSync("settings.json");
  writeFirstSettings("settings.json");
  expect(await builds(), "with other keys").toBe(1);

  writeFileSync("index.html", "newer");
  vi.mocked(build).mockRejectedValueOnce(new Error("interrupted"));
  await expect(buildApp("dist")).rejects.toThrow("interrupted");
  // As at the last complete build. But the folder holds parts of the other one.
  writeFileSync("index.html", "new");
  expect(await builds(), "after an interrupted build").toBe(1);
  expect(await builds()).toBe(0);
});

test("files are kept for a week after a newer build has replaced them", () => {
  mkdirSync("dist/assets", { recursive: true });
  for (const days of [40, 20, 3]) {
    const time = Date.now() / 1000 - days * 86_400;
    for (const [at, name] of [`${days}.js`, `${days}.css`].entries()) {
      writeFileSync(`dist/assets/${name}`, "");
      utimesSync(`dist/assets/${name}`, time + at, time + at);
    }
  }
  dropOldFiles("dist");
  expect(readdirSync("dist/assets").sort()).toEqual(["20.css", "20.js", "3.css", "3.js"]);
});
