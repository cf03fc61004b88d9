import { inject } from "vitest";
import { serveBuiltApp } from "../../service/serveBuiltApp";
import type { Settings } from "../../service/settings";
import { startService } from "../../service/startService";
import { type ServiceOnOwnData, startOnOwnData } from "../../service/testing/startOnOwnData";
import { testSettings } from "./testSettings";

/** The real service with the built app, on free ports, and at the same addresses after a restart. */
export function startTestService(changed: Partial<Settings> = {}): Promise<ServiceOnOwnData> {
  return startOnOwnData((dataFolder, before) =>
    startService({
      settings: { ...testSettings(dataFolder), ...changed, ...before },
      serveApp: serveBuiltApp(inject("builtPages")),
      log: () => {},
    }),
  );
}
