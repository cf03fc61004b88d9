import { event } from "./KVReporter";

/** The home tab's quick actions and the AI lab. */
export const KVIndexReport = {
  reportClickQuickStart: event("10601/0004"),
  reportQuickStartResult: event(
    "10601/0005",
    ({ isSuccess = true, resCode = "" }: { isSuccess?: boolean; resCode?: number | "" } = {}) => ({
      key1: isSuccess ? 1 : 2,
      key2: resCode,
    }),
  ),
  reportClickCreateMeet: event("10601/0006"),
  reportClickJoinMeet: event("10601/0007"),
  reportAiLabBack: event(
    "40101/0001",
    (lab: { isAiOpen: boolean; denoiseValue: number; isYoungerOpen: boolean; source: number }) => ({
      key1: lab.isAiOpen,
      key2: lab.denoiseValue,
      key3: lab.isYoungerOpen,
      key4: lab.source,
    }),
  ),
};
