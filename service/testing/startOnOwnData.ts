import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { RunningService } from "../startService";

export interface ServiceOnOwnData extends RunningService {
  readonly dataFolder: string;
  /** Restarts the service on the same data. `meanwhile` can change the data in between. */
  restart(meanwhile?: () => void): Promise<void>;
}

/** A service for tests. Its data folder is deleted when it stops. After a restart, `start` gets the former origins. */
export async function startOnOwnData(
  start: (dataFolder: string, before?: Pick<RunningService, "appOrigin" | "siteOrigin">) => Promise<RunningService>,
): Promise<ServiceOnOwnData> {
  const dataFolder = mkdtempSync(join(tmpdir(), "kestova-data-"));
  let running = await start(dataFolder);
  return {
    dataFolder,
    get appOrigin() {
      return running.appOrigin;
    },
    get siteOrigin() {
      return running.siteOrigin;
    },
    get store() {
      return running.store;
    },
    get hasMediaServer() {
      return running.hasMediaServer;
    },
    async restart(meanwhile) {
      const { appOrigin, siteOrigin } = running;
      await running.stop();
      meanwhile?.();
      running = await start(dataFolder, { appOrigin, siteOrigin });
    },
    async stop() {
      await running.stop();
      rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}
