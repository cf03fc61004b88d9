import { build } from "vite";
import { readSettings, writeFirstSettings } from "../service/ground/settings";
import { refuseSecondService } from "../service/onlyService";
import { serveBuiltApp } from "../service/serveBuiltApp";
import { startService } from "../service/startService";
import { dropOldFiles } from "./dropOldFiles";

const file = process.env.KESTOVA_SETTINGS ?? "settings.json";
try {
  writeFirstSettings(file);
  const settings = readSettings(file);
  // Before the build, which changes the files that a running service serves.
  await refuseSecondService(settings.dataFolder);
  dropOldFiles("dist");
  await build({ logLevel: "warn" });
  const service = await startService({ settings, serveApp: serveBuiltApp("dist") });
  console.info(`\nKestova is ready: open ${service.appOrigin}`);
  const way = service.hasMediaServer
    ? "go through Janus"
    : "go from browser to browser: for meetings of more than eight see the README";
  console.info(`Sound and pictures ${way}.\n`);

  for (const signal of ["SIGINT", "SIGTERM"] as const) {
    process.once(signal, () => service.stop().then(() => process.exit(0)));
  }
} catch (error) {
  console.error(`\nKestova cannot start: ${error instanceof Error ? error.message : error}\n`);
  process.exit(1);
}
