import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { throwLater } from "../../platform/throwLater";
import { type Page, PageStack, type PushedPage } from "./PageStack";

vi.mock("../../platform/throwLater");

let disposed: string[];
let stack: PageStack;

beforeEach(() => {
  vi.useFakeTimers();
  disposed = [];
  stack = new PageStack();
});

afterEach(() => {
  vi.useRealTimers();
});

function page(name: string, more: Partial<Page> = {}): Page {
  return { name, draw: () => name, dispose: () => disposed.push(name), ...more };
}

const names = (pages: readonly { page: Page }[]) => pages.map(({ page }) => page.name).join(" ");

test("a dialog removes only itself, and only once", () => {
  for (const name of ["home", "form"]) stack.push(page(name));
  const dialog = stack.push(page("dialog", { overlay: true }));
  stack.push(page("help"));
  dialog.remove();
  dialog.remove();
  expect(names(stack.pages)).toBe("home form help");
  expect(disposed).toEqual(["dialog"]);
});

test.each([
  ["pop", (stack: PageStack) => stack.pop(), "home sales north north", "team"],
  [
    "popUntil stops at the nearer of two",
    (stack: PageStack) => stack.popUntil("north"),
    "home sales north north",
    "team",
  ],
  ["popUntil a deeper page", (stack: PageStack) => stack.popUntil("sales"), "home sales", "team north north"],
  ["popUntil an unknown page", (stack: PageStack) => stack.popUntil("south"), "home", "team north north sales"],
  ["popToRoot", (stack: PageStack) => stack.popToRoot(), "home", "team north north sales"],
])("%s", (_, pop, left, gone) => {
  for (const name of ["home", "sales", "north", "north", "team"]) stack.push(page(name));
  pop(stack);
  expect(names(stack.pages)).toBe(left);
  expect(disposed.join(" ")).toBe(gone);
});

test("the first page cannot be popped", () => {
  stack.push(page("home"));
  stack.pop();
  stack.popToRoot();
  expect(names(stack.pages)).toBe("home");
});

test("only a visible page is still drawn while it slides out", () => {
  for (const name of ["home", "form", "help"]) stack.push(page(name));
  stack.popToRoot();
  expect(names(stack.drawn)).toBe("home help");
  stack.push(page("score"));
  expect(names(stack.drawn)).toBe("home help score");
  vi.advanceTimersByTime(300);
  expect(names(stack.drawn)).toBe("home score");
});

test("going back asks the page first, and leaves the app on the first page", async () => {
  let agrees = false;
  const asked = { mayPop: async () => agrees };
  stack.push(page("home", asked));
  stack.push(page("room", asked));
  stack.push(page("help"));
  const answers = [await stack.back(), await stack.back()];
  expect(names(stack.pages)).toBe("home room");
  agrees = true;
  answers.push(await stack.back(), await stack.back());
  expect(answers).toEqual(["stay", "stay", "stay", "leave"]);
  expect(names(stack.pages)).toBe("home");
});

test("a page that opens while another one is asked stays open", async () => {
  stack.push(page("home"));
  let agree = (_: boolean) => {};
  stack.push(page("form", { mayPop: () => new Promise((resolve) => (agree = resolve)) }));
  const back = stack.back();
  stack.push(page("help"));
  agree(true);
  expect(await back).toBe("stay");
  expect(names(stack.pages)).toBe("home help");
});

test("if `dispose` of one page throws, the others are still disposed", () => {
  const error = new Error("The line is dead");
  const dispose = () => {
    throw error;
  };
  stack.push(page("home"));
  stack.push(page("form"));
  stack.push(page("room", { dispose }));
  stack.popToRoot();
  expect(disposed).toEqual(["form"]);
  expect(throwLater).toHaveBeenCalledExactlyOnceWith(error);
});

describe("where there is room for a column beside the first page", () => {
  let isWide: boolean;
  /** Opens a page or dialog by a tap in another one. */
  const open = (name: string, from: PushedPage, more: Partial<Page> = {}) => {
    stack.tap(from);
    return stack.push(page(name, more));
  };
  const usable = () => names(stack.pages.filter((pushed) => stack.isUsable(pushed)));
  let room: PushedPage;

  beforeEach(() => {
    isWide = true;
    stack = new PageStack(() => isWide);
    room = stack.push(page("room"));
  });

  test("the user can use both, until a dialog opens", () => {
    const chat = open("chat", room);
    expect([usable(), stack.isCovered(room)]).toEqual(["room chat", false]);
    const settings = open("settings", chat);
    expect([usable(), stack.isCovered(chat)]).toEqual(["room settings", true]);
    const dialog = open("dialog", room, { overlay: true });
    expect(usable()).toBe("dialog");
    dialog.remove();
    settings.remove();
    expect(usable()).toBe("room chat");
  });

  test("a page that is opened in the first one replaces the column, at once", () => {
    const chat = open("chat", room);
    open("settings", chat);
    open("members", room);
    expect([names(stack.drawn), disposed.join(" ")]).toEqual(["room members", "settings chat"]);
  });

  test("the second click of a double click hits nothing in a page that opens, nor in what moves for it", () => {
    const chat = open("chat", room);
    expect(stack.resting).toBe(chat);
    vi.advanceTimersByTime(300);
    expect(stack.resting).toBeUndefined();
  });

  test("a dialog stands over the part in which it was opened, also the next one", () => {
    const list = open("members", room);
    const sheet = open("sheet", list, { overlay: true });
    sheet.remove();
    const name = open("name", sheet, { overlay: true });
    const menu = open("menu", room, { overlay: true });
    expect([sheet.isBeside, name.isBeside, menu.isBeside]).toEqual([true, true, false]);
    open("chat", sheet);
    expect(names(stack.pages)).toBe("room members name menu chat");
  });

  test("in a narrow window, the pages cover each other as usual", () => {
    const chat = open("chat", open("members", room));
    isWide = false;
    expect([usable(), stack.isCovered(room), stack.isSplit]).toEqual(["chat", true, false]);
    const receivers = open("receivers", chat, { overlay: true });
    isWide = true;
    expect(receivers.isBeside).toBe(true);
  });
});
