import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { defaults, randomKeys, type Settings } from "../settings";
import { type RunningService, startService } from "../startService";
import type { Times } from "../times";
import { TestClient } from "./TestClient";

type Changes = Partial<Omit<Settings, "times">> & { times?: Partial<Times> };

export interface TestService extends RunningService {
  readonly dataFolder: string;
  /** A page of the app, over a real socket. */
  connect(device?: string): Promise<TestClient>;
  /** Stops the service and starts it again on the same data. */
  restart(): Promise<void>;
}

/** The real service on free ports with a fresh data folder. It ends with the test. */
export async function startTestService({ times, ...changes }: Changes = {}): Promise<TestService> {
  const dataFolder = mkdtempSync(join(tmpdir(), "kestova-service-"));
  const settings: Settings = {
    ...defaults,
    ...randomKeys(),
    appOrigin: "http://localhost:0",
    siteOrigin: "http://localhost:0",
    dataFolder,
    ...changes,
    times: { ...defaults.times, ...times },
  };
  const start = () =>
    startService({ settings, serveApp: () => (_request, response) => response.writeHead(404).end(), log: () => {} });
  let running = await start();
  onTestFinished(async () => {
    await running.stop();
    rmSync(dataFolder, { recursive: true, force: true });
  });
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
    stop: () => running.stop(),
    async restart() {
      await running.stop();
      running = await start();
    },
    connect: (device = "phone") => TestClient.open(running.appOrigin, device),
  };
}
