import { beforeAll } from "vitest";
import { type Seeded, seed } from "../../service/seed";
import type { setStage } from "./stage";

/** Two meetings that have begun, "Secret plans" with a password and "Monday" without one, for all tests of a file. */
export function setMeetings(stage: ReturnType<typeof setStage>) {
  const meetings = {} as Record<"secret" | "open", Seeded["meetings"][string]>;
  beforeAll(async () => {
    const meeting = { organiser: "host", minutes: 60, begin: "+0m" };
    const seeded = await seed(stage.service.store, {
      accounts: [{ key: "host", mobile: "13800000009" }],
      meetings: [
        { ...meeting, key: "secret", title: "Secret plans", password: true },
        { ...meeting, key: "open", title: "Monday" },
      ],
    });
    Object.assign(meetings, seeded.meetings);
  });
  return meetings;
}
