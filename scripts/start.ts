import { consoleLog, logFailure, outliveFailures } from "../service/ground/log";
import { readSettings, writeFirstSettings } from "../service/ground/settings";
import { isJanusInstalled } from "../service/media/server/JanusProcess";
import { refuseSecondService } from "../service/onlyService";
import { serveBuiltApp } from "../service/serveBuiltApp";
import { buildApp } from "./buildApp";

const file = process.env.KESTOVA_SETTINGS ?? "settings.json";
try {
  writeFirstSettings(file);
  const settings = readSettings(file);
  // Before the build, which changes the files that a running service serves.
  await refuseSecondService(settings.dataFolder);
  await buildApp("dist");
  // Loaded late, as the build generates some of its code.
  const { startService } = await import("../service/startService");
  const service = await startService({ settings, serveApp: serveBuiltApp("dist") });
  outliveFailures();
  console.info(`\nKestova is ready: open ${service.appOrigin}`);
  const way = service.hasMediaServer ? "through Janus" : "from browser to browser";
  const advice = isJanusInstalled() ? "" : ": for meetings of more than eight see the README";
  console.info(`Sound and pictures go ${way}${advice}.\n`);

  for (const signal of ["SIGINT", "SIGTERM"] as const) {
    process.once(signal, () =>
      service
        .stop()
        .catch((error) => logFailure(consoleLog, error))
        .finally(() => process.exit()),
    );
  }
} catch (error) {
  console.error(`\nKestova cannot start: ${error instanceof Error ? error.message : error}\n`);
  process.exit(1);
}
