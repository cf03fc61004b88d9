import { build } from "vite";
import { serveBuiltApp } from "../service/serveBuiltApp";
import { readSettings, writeFirstSettings } from "../service/settings";
import { startService } from "../service/startService";

const file = process.env.KESTOVA_SETTINGS ?? "settings.json";
writeFirstSettings(file);
await build({ logLevel: "warn" });
const service = await startService({ settings: readSettings(file), serveApp: serveBuiltApp("dist") });
console.info(`\nKestova is ready: open ${service.appOrigin}\n`);

for (const signal of ["SIGINT", "SIGTERM"] as const) {
  process.once(signal, () => service.stop().then(() => process.exit(0)));
}
