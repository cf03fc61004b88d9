import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { inject } from "vitest";
import { serveBuiltApp } from "../../service/serveBuiltApp";
import type { Settings } from "../../service/settings";
import { type RunningService, startService } from "../../service/startService";
import { testSettings } from "./testSettings";

export interface TestService extends RunningService {
  readonly dataFolder: string;
  /** Stops it and starts it again, at the same addresses and with what it had stored. */
  restart(): Promise<void>;
}

/** The real service on free ports, with a data folder of its own. */
export async function startTestService(changed: Partial<Settings> = {}): Promise<TestService> {
  const dataFolder = mkdtempSync(join(tmpdir(), "kestova-data-"));
  const start = (settings: Partial<Settings>) =>
    startService({
      settings: { ...testSettings(dataFolder), ...changed, ...settings },
      serveApp: serveBuiltApp(inject("builtPages")),
      log: () => {},
    });
  let running = await start({});
  const { appOrigin, siteOrigin } = running;
  return {
    dataFolder,
    appOrigin,
    siteOrigin,
    get store() {
      return running.store;
    },
    async restart() {
      await running.stop();
      running = await start({ appOrigin, siteOrigin });
    },
    async stop() {
      await running.stop();
      rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}
