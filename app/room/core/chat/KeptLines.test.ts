import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { everybody } from "./KVIMContentBean";

const guest = { uid: "70", isAnonymous: true };
const user = { uid: "7", isAnonymous: false };
let stored: Map<string, string>;
/** In characters. */
let space: number;

beforeEach(() => {
  stored = new Map();
  space = 5_000_000;
  vi.stubGlobal("sessionStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    removeItem: (key: string) => stored.delete(key),
    setItem(key: string, text: string) {
      if ([...stored.values(), text].join("").length > space) throw new DOMException("", "QuotaExceededError");
      stored.set(key, text);
    },
  });
});

afterEach(() => void vi.unstubAllGlobals());

/** Loads the tab, again if it was loaded before. */
async function loadTab() {
  vi.resetModules();
  const { keptLink } = await import("../../../session/keptLink");
  const { signedIn } = await import("../../../core/signedIn");
  const { CommonDataModel } = await import("../state/CommonDataModel");
  const { KeptLines } = await import("./KeptLines");
  const enter = (who: typeof user, roomId = "6") => {
    signedIn.change(who);
    const room = new CommonDataModel({ meetingId: "5", roomId });
    return { room, kept: new KeptLines(room) };
  };
  return { keptLink, enter };
}

const line = (senderUid: string, receiverUid: string, content: string) => ({
  senderUid,
  receiverUid,
  content,
  timestamp: 1,
});

/** A chat of three lines, of which the user has seen two. Ben has written one and left. */
async function chat(who: typeof user) {
  const { enter } = await loadTab();
  const { room, kept } = enter(who);
  room.members.setUserInfo("8", { nick: "Ben" });
  const lines = [line("8", everybody, "to all"), line("8", who.uid, "to you"), line(who.uid, "8", "to Ben")];
  kept.keep(lines.slice(0, 2), 2);
  kept.keep(lines, 2);
}

test.each([
  ["a guest", guest, guest, true],
  ["the next guest in the tab", guest, { ...guest, uid: "71" }, false],
  ["the same user", user, user, true],
  ["another user of the tab", user, { ...user, uid: "9" }, false],
  ["a guest in the tab of a user", user, guest, false],
])("after a reload, whether %s sees the chat", async (_, before, after, sees) => {
  await chat(before);
  const { enter } = await loadTab();
  const { room, kept } = enter(after);
  const lines = [line("8", everybody, "to all"), line("8", after.uid, "to you"), line(after.uid, "8", "to Ben")];
  expect(kept.takeEarlier()).toEqual(sees ? { lines, seen: 2 } : { lines: [], seen: 0 });
  expect(room.members.profileOf("8").userName === "Ben").toBe(sees);
});

test("the chat of another room is not shown, and neither is a damaged one", async () => {
  await chat(user);
  expect((await loadTab()).enter(user, "60").kept.takeEarlier().lines).toEqual([]);
  stored.set("main chat 1", '{"content":"to');
  expect((await loadTab()).enter(user).kept.takeEarlier().lines).toEqual([]);
});

test("no text stays in the tab when nothing leads back to the meeting", async () => {
  await chat(user);
  const { keptLink, enter } = await loadTab();
  // The meeting has answered. If it lets the user in, he still gets his chat.
  keptLink.meetingUrl = "";
  expect(stored.size).toBe(0);
  expect(enter(user).kept.takeEarlier().lines).toHaveLength(3);
});

test("what no longer fits is left out", async () => {
  space = 300;
  await chat(user);
  expect((await loadTab()).enter(user).kept.takeEarlier().lines.length).toBeOneOf([1, 2]);
});
