import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { addLicences } from "./scripts/addLicences.ts";
import { readBuildFacts } from "./scripts/buildFacts.ts";
import { compressFiles } from "./scripts/compressFiles.ts";
import { drawPictures } from "./scripts/drawPictures.ts";
import { fetchParts } from "./scripts/fetchParts.ts";
import { groupModules } from "./scripts/groupModules.ts";
import { stylesLast } from "./scripts/stylesLast.ts";

export default defineConfig({
  plugins: [
    react(),
    drawPictures(),
    fetchParts({
      lists: {
        home: ["app/meetings/home/KVMeetingIndexWidget.tsx"],
        room: ["app/links/JumpManager.ts", "app/room/openRoom.tsx"],
      },
      first: ["app/room", "app/whiteboard"],
      never: ["app/shell/lab"],
    }),
    stylesLast(),
    addLicences(["@fontsource/lato/LICENSE", "@tabler/icons/LICENSE", "libphonenumber-js/LICENSE.Apache"]),
    compressFiles(),
  ],
  define: { __BUILD_FACTS__: JSON.stringify(readBuildFacts()) },
  // Fonts inlined in the styles would be loaded by every browser, also those meant only for old browsers.
  build: {
    outDir: "dist",
    target: ["es2022", "safari16"],
    assetsInlineLimit: 0,
    emptyOutDir: false,
    rolldownOptions: { checks: { bundlerTimings: false }, output: { codeSplitting: groupModules() } },
  },
});
