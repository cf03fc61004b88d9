import { test } from "vitest";
import { getLocale } from "../app/core/texts/KVLocale";
import { KVLocaleEn, type TextKey } from "../app/core/texts/KVLocaleEn";
import { report, timeOf } from "./measure";

test("a text looked up by its key, against a Map of the same texts", async () => {
  const keys = Object.keys(KVLocaleEn) as TextKey[];
  const map = new Map(keys.map((key) => [key, getLocale(key)]));
  const nanoseconds = async (find: (key: TextKey) => string | undefined) => {
    const rounds = 200;
    let length = 0;
    const all = await timeOf(20, () => {
      for (let round = 0; round < rounds; round += 1) for (const key of keys) length += find(key)?.length ?? 0;
    });
    if (length === 0) throw new Error("No text was found");
    return (all * 1e6) / rounds / keys.length;
  };
  const ours = await nanoseconds(getLocale);
  const baseline = await nanoseconds((key) => map.get(key));
  // Five million lookups per second are enough, or as many as the Map manages on a slower machine.
  report("Text lookup", { ours, baseline, unit: "ns", aim: Math.max(1, Math.floor(200 / baseline)) });
});
