/*
 * Pins down what `Listeners` promises when its list changes during an event, when a listener is in
 * it twice and when one throws. Handlers of SDK events rely on these rules.
 */
import { expect, test, vi } from "vitest";
import { throwLater } from "../../platform/throwLater";
import { Listeners } from "./Listeners";

// Replaces the function with a mock, so that the error is only recorded and not thrown into the
// test run.
vi.mock("../../platform/throwLater");

interface Guest {
  greeted?(name: string): void;
  left?(): void;
}

test("adding or removing a listener during an event counts from the next one", () => {
  const guests = new Listeners<Guest>();
  const heard: string[] = [];
  const late: Guest = { greeted: (name) => heard.push(`late ${name}`) };
  const second: Guest = { greeted: (name) => heard.push(`second ${name}`) };
  const first: Guest = {
    greeted(name) {
      heard.push(`first ${name}`);
      // The running `tell` still loops over the old list of `first` and `second`, so `second`
      // hears Ada. The next one finds only `late`.
      guests.remove(first);
      guests.remove(second);
      guests.add(late);
    },
  };
  guests.add(first);
  guests.add(second);
  guests.tell("greeted", "Ada");
  guests.tell("greeted", "Bo");
  expect(heard).toEqual(["first Ada", "second Ada", "late Bo"]);
});

test("a listener that is added twice hears everything twice, until it is removed once", () => {
  const guests = new Listeners<Guest>();
  const guest = { greeted: vi.fn() };
  guests.add(guest);
  guests.add(guest);
  guests.tell("greeted", "Ada");
  // Takes out one of the two entries, so Bo is heard once.
  guests.remove(guest);
  guests.tell("greeted", "Bo");
  guests.tell("left");
  expect(guest.greeted.mock.calls).toEqual([["Ada"], ["Ada"], ["Bo"]]);
});

test("a listener that throws does not stop the others, and its error is still reported", () => {
  const guests = new Listeners<Guest>();
  const guest = { greeted: vi.fn() };
  const error = new Error("no greeting");
  guests.add({
    greeted() {
      throw error;
    },
  });
  guests.add(guest);
  guests.tell("greeted", "Ada");
  expect(guest.greeted).toHaveBeenCalledOnce();
  expect(throwLater).toHaveBeenCalledWith(error);
});
