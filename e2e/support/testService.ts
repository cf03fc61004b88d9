import { inject } from "vitest";
import type { Settings } from "../../service/ground/settings";
import { serveBuiltApp } from "../../service/serveBuiltApp";
import { startService } from "../../service/startService";
import { type ServiceOnOwnData, startOnOwnData } from "../../service/testing/startOnOwnData";
import { testSettings } from "./testSettings";

/** The real service with the built app, on free ports. After a restart it keeps its addresses. */
export function startTestService(changed: Partial<Settings> = {}, hasMediaServer = false): Promise<ServiceOnOwnData> {
  return startOnOwnData((dataFolder, before) =>
    startService({
      settings: { ...testSettings(dataFolder, hasMediaServer), ...changed, ...before },
      serveApp: serveBuiltApp(inject("builtPages")),
      log: () => {},
    }),
  );
}
