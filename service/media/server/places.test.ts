import { expect, test } from "vitest";
import { fillPlaces, newPlaces } from "./places";

const places = () => [...newPlaces("video"), ...newPlaces("audio")];
const named = (prefix: string, count: number) => new Set(Array.from({ length: count }, (_, index) => prefix + index));
const none = new Set<string>();

test("pictures leave their places when nobody wishes them, and voices when others need them", () => {
  const all = places();
  const carried = () => all.flatMap(({ feed }) => feed ?? []).sort();
  fillPlaces(all, { video: new Set(["a", "b"]), audio: new Set(["a", "b"]) });
  const before = all.map(({ feed }) => feed);
  fillPlaces(all, { video: new Set(["b"]), audio: new Set(["b"]) });
  expect(carried()).toEqual(["a", "b", "b"]);
  fillPlaces(all, { video: new Set(["b", "a"]), audio: new Set(["a", "b"]) });
  expect(all.map(({ feed }) => feed)).toEqual(before);
  fillPlaces(all, { video: none, audio: new Set(["b", ...named("c", 7)]) });
  expect(carried()).toEqual(["b", ...named("c", 7)]);
});

test("eight places more come whenever all are taken, and nobody moves", () => {
  const all = places();
  fillPlaces(all, { video: none, audio: named("a", 8) });
  const before = all.map(({ feed }) => feed);
  fillPlaces(all, { video: none, audio: named("a", 20) });
  expect(all.slice(0, 16).map(({ feed }) => feed)).toEqual(before);
  expect(all).toHaveLength(32);
  expect(new Set(all.flatMap(({ feed }) => feed ?? []))).toEqual(named("a", 20));
});
