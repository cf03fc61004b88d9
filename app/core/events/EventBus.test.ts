import { expect, test } from "vitest";
import { EventBus } from "./EventBus";

class Ring {
  constructor(readonly times: number) {}
}
class Knock {}

test("listeners get the events of their class, after the caller's code has run", async () => {
  const bus = new EventBus();
  const heard: unknown[] = [];
  bus.fire(new Ring(1));
  const stop = bus.on(Ring, ({ times }) => heard.push(times));
  bus.on(Object, (event) => heard.push(event.constructor.name));
  bus.fire(new Ring(2));
  bus.fire(new Knock());
  heard.push("fired");
  await null;
  expect(heard).toEqual(["fired", 2, "Ring", "Knock"]);

  bus.fire(new Ring(3));
  stop();
  await null;
  expect(heard.slice(4)).toEqual(["Ring"]);
});
