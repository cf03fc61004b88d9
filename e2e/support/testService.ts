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
}

/** The real service on free ports, with a data folder of its own. */
export async function startTestService(changed: Partial<Settings> = {}): Promise<TestService> {
  const dataFolder = mkdtempSync(join(tmpdir(), "kestova-data-"));
  const service = await startService({
    settings: { ...testSettings(dataFolder), ...changed },
    serveApp: serveBuiltApp(inject("builtPages")),
    log: () => {},
  });
  return {
    ...service,
    dataFolder,
    async stop() {
      await service.stop();
      rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}
