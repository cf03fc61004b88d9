import { existsSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { build, type Plugin } from "vite";
import type { TestProject } from "vitest/node";
import { findChromium } from "./findChromium";
import { testSettings } from "./testSettings";

declare module "vitest" {
  interface ProvidedContext {
    builtPages: string;
    chromium: ReturnType<typeof findChromium>;
  }
}

const titleOf = (script: string) => script.charAt(0).toUpperCase() + script.slice(1, script.indexOf("."));

/** A bare page is one script. Only pages with their own styles have their own HTML. */
const htmlOf = (script: string) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover, interactive-widget=resizes-content" />
    <meta name="site" content="" />
    <title>${titleOf(script)}</title>
  </head>
  <body style="margin: 0">
    <div id="app"></div>
    <script type="module" src="./${script}"></script>
  </body>
</html>`;

const folder = resolve("e2e/pages");
const scripts = readdirSync(folder).filter((file) => /\.tsx?$/.test(file));
const pages = new Map(scripts.map((script) => [join(folder, script.replace(/\.tsx?$/, ".html")), script]));

const writePages: Plugin = {
  name: "bare-pages",
  enforce: "pre",
  resolveId: (id) => (pages.has(resolve(id)) ? resolve(id) : undefined),
  load(id) {
    const script = pages.get(id);
    return script && !existsSync(id) ? htmlOf(script) : undefined;
  },
};

/** Builds the bare pages that some of the browser tests use, and the app for all of them as its users get it. */
export default async function buildPages(project: TestProject): Promise<() => void> {
  project.provide("chromium", findChromium());
  const place = mkdtempSync(join(tmpdir(), "kestova-pages-"));
  const settingsFile = join(place, "settings.json");
  const outDir = join(place, "app");
  writeFileSync(settingsFile, JSON.stringify(testSettings(place)));
  process.env.KESTOVA_SETTINGS = settingsFile;
  // The test runner sets "test", which would build React's slow development version.
  process.env.NODE_ENV = "production";
  await build({
    logLevel: "warn",
    plugins: [writePages],
    build: {
      outDir,
      emptyOutDir: true,
      // Not with the app's groups of modules: a page would run code that it does not import.
      rolldownOptions: { input: [...pages.keys()], output: { codeSplitting: true } },
    },
  });
  // The app on its own: with the pages, its first script would be split into a hundred files.
  await build({ logLevel: "warn", build: { outDir } });
  project.provide("builtPages", outDir);
  return () => rmSync(place, { recursive: true, force: true });
}
