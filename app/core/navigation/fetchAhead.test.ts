import { expect, test, vi } from "vitest";
import { LocalStorage } from "../preferences/LocalStorage";
import { fetchAhead } from "./fetchAhead";

test("all parts are fetched once a day, also those that were lost at first", async () => {
  vi.useFakeTimers({ now: 0, toFake: ["setTimeout", "clearTimeout", "Date"] });
  let kept: string | null = null;
  vi.spyOn(LocalStorage, "get").mockImplementation(async () => kept);
  vi.spyOn(LocalStorage, "set").mockImplementation(async (_, text) => {
    kept = text;
    return true;
  });
  vi.stubGlobal("window", {});
  vi.stubGlobal("document", { querySelector: () => ({ content: "/assets/parts-1.json" }) });
  const parts = ["assets/a.js", "assets/b.css", "assets/c.js", "assets/d.js", "assets/e.js"];
  const came: string[] = [];
  let isLineCut = true;
  let lists = 0;
  vi.stubGlobal("fetch", async (address: string) => {
    if (address.endsWith(".json")) {
      lists += 1;
      return Response.json(parts);
    }
    if (isLineCut) throw new TypeError("Failed to fetch");
    came.push(address.slice(1));
    return new Response("");
  });

  const fetching = fetchAhead();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(came).toEqual([]);
  isLineCut = false;
  await vi.advanceTimersByTimeAsync(20_000);
  await fetching;
  expect(came.sort()).toEqual(parts);

  await fetchAhead();
  expect(lists).toBe(1);
});
