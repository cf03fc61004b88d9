/*
 * Times chat lines between real browser pages and measures how a burst of them loads a page. The
 * first test compares the way through the app, from the tap to the drawn line, with the bare calls
 * between two members in another meeting. For both ways a watcher starts on the receiving page
 * before the line is sent, and the result is the difference of two clock readings from two pages.
 * The second test fills an open chat with 2,000 lines and takes the longest task of the page that
 * shows them.
 */
import { create, toBinary } from "@bufbuild/protobuf";
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { type Member, TestMeeting } from "../../e2e/support/meeting";
import { setStage } from "../../e2e/support/stage";
import { UserGroup } from "../../protocol/catalogue";
import { KVMessageContentManager } from "../../protocol/KVMessageContentManager";
import { frame, middle, report } from "../measure";
import { slowestTask } from "../support/slowestTask";

const stage = setStage();

/** Opens a member's page with the chat open. */
async function openChat(meeting: TestMeeting, nick: string): Promise<Page> {
  const address = `${stage.service.appOrigin}/e2e/pages/room.html`;
  const page = await newPerson(stage.browser, address, { viewport: { width: 812, height: 375 } });
  await meeting.openRoom(page, { nick, closeCamera: true });
  await page.getByRole("button", { name: /^Chat/ }).click();
  // The text box shows that the chat is open; measuring before that would count the opening too.
  await page.getByRole("textbox", { name: "Message" }).waitFor();
  return page;
}

/**
 * Builds a text message from a member to the whole room he is in, with both ids turned into
 * numbers.
 */
const lineOf = ({ room, uid }: Member, text: string) => ({
  sender: { type: "User", id: Number(uid) },
  receiver: { type: "ChatRoom", id: Number(room) },
  chatContent: { dataType: 5, content: KVMessageContentManager.packageContent(text) },
});

/** The time at which a page has drawn the line with this text, in milliseconds since 1970. */
const drawnAt = (page: Page, text: string): Promise<number> =>
  page.evaluate(async (text) => {
    // Takes whichever comes first in the document, an `output` element or the list labelled
    // "Chat", so that one function serves the app's page and the bare one.
    const lines = document.querySelector('output, [role="list"][aria-label="Chat"]') as HTMLElement;
    // The text must be new to the page, or the wait ends at once; the callers put the turn's
    // number into it. Checking before observing also covers a line that is already there.
    while (!lines.textContent?.includes(text)) {
      await new Promise<void>((resolve) => {
        // Nothing is awaited between the check and `observe`, so no change can slip in between.
        const changes = new MutationObserver(() => {
          changes.disconnect();
          resolve();
        });
        changes.observe(lines, { childList: true, subtree: true, characterData: true });
      });
    }
    // The text is in the document before it is painted, so the time runs on to the next frame.
    await new Promise(requestAnimationFrame);
    // `performance.now()` alone counts from the page's own start. With `timeOrigin` added,
    // readings from two pages can be subtracted.
    return performance.timeOrigin + performance.now();
  }, text);

/** From the tap on "Send" until the other's page has drawn the line. */
async function tapToLine(from: Page, to: Page, text: string): Promise<number> {
  await from.getByRole("textbox", { name: "Message" }).fill(text);
  // Not awaited yet: the watcher has to be under way before the tap, or a fast line would be timed
  // too late.
  const drawn = drawnAt(to, text);
  const tapped = await from.evaluate(() => {
    const send = [...document.querySelectorAll("button")].find(({ textContent }) => textContent === "Send");
    // Read inside the page just before the click, so the way from the test to the browser does not
    // count.
    const now = performance.timeOrigin + performance.now();
    send?.click();
    return now;
  });
  return (await drawn) - tapped;
}

/** The same two calls and the event, without the app. */
async function callsToLine(from: Member, to: Member, text: string): Promise<number> {
  const { name, request } = UserGroup.vmtgGrpmgrCheckSensitiveWord;
  // The encoded request travels into the page as plain numbers and becomes a `Uint8Array` again
  // there.
  const word = [...toBinary(request, create(request, { word: text }))];
  const drawn = drawnAt(to.page, text);
  const began = await from.page.evaluate(
    async ({ name, word, line }) => {
      const now = performance.timeOrigin + performance.now();
      const check = { mFunctionName: name, mRequestData: Uint8Array.from(word) };
      // The message waits for the answer to the word check, so the time holds two round trips in a
      // row.
      await window.member.call("sendRequestWithParameters", check, "portix_service");
      await window.member.call("sendMessage", line, "portix_chatto");
      return now;
    },
    { name, word, line: lineOf(from, text) },
  );
  return (await drawn) - began;
}

test("a line from one page to another, against the bare calls", async () => {
  // Two meetings, so that the lines of one pair do not reach the pages of the other.
  const [meeting, bareMeeting] = [new TestMeeting(stage.service), new TestMeeting(stage.service)];
  const [anna, ben] = [await openChat(meeting, "Anna"), await openChat(meeting, "Ben")];
  const [bare, other] = [await bareMeeting.enter(stage.browser), await bareMeeting.enter(stage.browser)];
  const ours: number[] = [];
  const baseline: number[] = [];
  // Alternating, so that both run under the same load. The first ones are a warm-up.
  for (let turn = 0; turn < 60; turn += 1) {
    const times = [await tapToLine(anna, ben, `ours ${turn};`), await callsToLine(bare, other, `bare ${turn};`)];
    // Of the 60 turns, 10 to 59 count, which leaves 50 times for each way.
    if (turn < 10) continue;
    ours.push(times[0] as number);
    baseline.push(times[1] as number);
  }
  report("Chat line from page to page", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.3 });
});

test("2,000 lines that arrive at once, the longest task against a frame's time", async () => {
  const meeting = new TestMeeting(stage.service);
  const page = await openChat(meeting, "Anna");
  const talker = await meeting.enter(stage.browser);
  const longest = await slowestTask(page, async () => {
    await talker.page.evaluate(
      async (line) => {
        // The calls start without waiting for one another; with the last one below they make
        // 2,000.
        const lines = Array.from({ length: 1999 }, () => window.member.call("sendMessage", line, "portix_chatto"));
        await Promise.all(lines);
      },
      lineOf(talker, "Are you there?"),
    );
    // Sent after all the others have been answered, and with its own text, so that its arrival can
    // mark the end of the burst.
    await talker.call("sendMessage", lineOf(talker, "The last one"), "portix_chatto");
    await page.getByRole("listitem").getByText("The last one").waitFor();
    // Work that the page still does after the last line falls within the measured stretch too.
    await page.waitForTimeout(500);
  });
  report("Longest task of 2,000 chat lines", { ours: longest, baseline: frame, unit: "ms", aim: 1 });
});
