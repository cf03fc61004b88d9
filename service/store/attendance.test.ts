import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { beginStay, endStay, staysOf } from "./attendance";
import { Store } from "./Store";

test("of a user who joins a meeting again and again, only the newest stays are kept", () => {
  const folder = mkdtempSync(join(tmpdir(), "kestova-store-"));
  const store = new Store(folder);
  onTestFinished(() => {
    store.close();
    rmSync(folder, { recursive: true });
  });
  const stay = (uid: string, joined: number) => {
    beginStay(store, "100000001", uid, joined);
    endStay(store, "100000001", uid, joined);
  };
  store.together(() => {
    stay("8", 0);
    for (let joined = 0; joined < 510; joined += 1) stay("7", joined);
  });
  const stays = staysOf(store, "100000001", "7");
  expect([stays.length, stays[0]?.joined, stays.at(-1)?.joined]).toEqual([500, 10, 509]);
  expect(staysOf(store, "100000001", "8")).toHaveLength(1);
});
