import { execSync } from "node:child_process";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import facts from "./package.json" with { type: "json" };
import type { BuildFacts } from "./protocol/build.ts";
import { compressFiles } from "./scripts/compressFiles.ts";
import { drawPictures } from "./scripts/drawPictures.ts";
import { fetchParts } from "./scripts/fetchParts.ts";
import { stylesLast } from "./scripts/stylesLast.ts";
import { readSettings } from "./service/ground/settings.ts";

/** Counts the commits; an unpacked archive has none. */
function buildNumber(): string {
  try {
    return execSync("git rev-list --count HEAD", { stdio: ["ignore", "pipe", "ignore"] })
      .toString()
      .trim();
  } catch {
    return "0";
  }
}

function buildFacts(): BuildFacts {
  const settings = readSettings(process.env.KESTOVA_SETTINGS ?? "settings.json");
  const { appId, linkKey, feedbackKey, feedbackVector, socialDev, build } = settings;
  const keys = { appId, linkKey, feedbackKey, feedbackVector };
  return { ...build, version: facts.version, buildNumber: buildNumber(), ...keys, socialDev };
}

export default defineConfig({
  plugins: [
    react(),
    drawPictures(),
    fetchParts({ first: ["app/room", "app/whiteboard"], never: ["app/shell/lab"] }),
    stylesLast(),
    compressFiles(),
  ],
  define: { __BUILD_FACTS__: JSON.stringify(buildFacts()) },
  // Fonts inlined in the styles would be loaded by every browser, also those meant only for old browsers.
  build: {
    outDir: "dist",
    target: ["es2022", "safari16"],
    assetsInlineLimit: 0,
    emptyOutDir: false,
    rolldownOptions: { checks: { bundlerTimings: false } },
  },
});
