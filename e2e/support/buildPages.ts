import { mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import type { TestProject } from "vitest/node";
import { findChromium } from "./findChromium";
import { testSettings } from "./testSettings";

declare module "vitest" {
  interface ProvidedContext {
    builtPages: string;
    chromium: string;
  }
}

/** Builds the app once for all browser tests, and beside it the bare pages that some of them use. */
export default async function buildPages(project: TestProject): Promise<() => void> {
  project.provide("chromium", findChromium());
  const folder = mkdtempSync(join(tmpdir(), "kestova-pages-"));
  const settingsFile = join(folder, "settings.json");
  const outDir = join(folder, "app");
  writeFileSync(settingsFile, JSON.stringify(testSettings(folder)));
  process.env.KESTOVA_SETTINGS = settingsFile;
  // The test runner says "test", which would build React's slow development form.
  process.env.NODE_ENV = "production";
  const barePages = readdirSync("e2e/pages").filter((file) => file.endsWith(".html"));
  await build({
    logLevel: "warn",
    build: {
      outDir,
      emptyOutDir: true,
      rolldownOptions: { input: ["index.html", ...barePages.map((file) => join("e2e/pages", file))] },
    },
  });
  project.provide("builtPages", outDir);
  return () => rmSync(folder, { recursive: true, force: true });
}
