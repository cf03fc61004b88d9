import { expect, test } from "vitest";
import { fillPlaces, newPlaces } from "./places";

const places = () => [...newPlaces("video"), ...newPlaces("audio")];
const named = (prefix: string, count: number) => new Set(Array.from({ length: count }, (_, index) => prefix + index));
const none = new Set<string>();

test("a picture loses its place when nobody wants to see it, a voice when another one needs the place", () => {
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

test("when all places are taken, eight more are added, and nobody changes his place", () => {
  const all = places();
  fillPlaces(all, { video: none, audio: named("a", 8) });
  const before = all.map(({ feed }) => feed);
  fillPlaces(all, { video: none, audio: named("a", 20) });
  expect(all.slice(0, 16).map(({ feed }) => feed)).toEqual(before);
  expect(all).toHaveLength(32);
  expect(new Set(all.flatMap(({ feed }) => feed ?? []))).toEqual(named("a", 20));
});
