import { expect, test } from "vitest";
import { KVToast } from "../../../core/KVToast";
import { KVLocaleManager } from "../../../core/texts/KVLocaleManager";
import { CommonDataModel } from "../state/CommonDataModel";
import { ChatDraft } from "./ChatDraft";
import { everybody } from "./KVIMContentBean";

/** A draft to member 8. The test decides when sending ends, and how. */
function openDraft() {
  KVLocaleManager.localeManager.setLocale("en_US");
  const dataModel = new CommonDataModel({ meetingId: "5", roomId: "6" });
  dataModel.addMember("8");
  const sent: string[][] = [];
  let answer = (_: boolean) => {};
  const send = (text: string, receiver: string, uuid: string) => {
    sent.push([text, receiver, uuid]);
    return new Promise<boolean>((resolve) => (answer = resolve));
  };
  const draft = new ChatDraft({ dataModel }, { send });
  draft.choose("8");
  return { draft, dataModel, sent, answer: (hasGone: boolean) => answer(hasGone) };
}

test.each([
  ["nothing was typed meanwhile", "hello", true, ""],
  ["more was typed meanwhile", "hello, and $& more", true, ", and $& more"],
  ["another text was started meanwhile", "to say hello", true, "to say hello"],
  ["the text was changed meanwhile", "hallo", true, "hallo"],
  ["sending failed", "hello, and more", false, "hello, and more"],
])("the text field after sending, when %s", async (_, typed, hasGone, left) => {
  const { draft, answer } = openDraft();
  draft.type("hello");
  const sending = draft.send();
  draft.type(typed);
  answer(hasGone);
  await sending;
  expect(draft.text).toBe(left);
});

test("a text is not changed while an input method composes it", async () => {
  const { draft, answer } = openDraft();
  draft.type("hello");
  const sending = draft.send();
  draft.compose(true);
  draft.type("hellon");
  answer(true);
  await sending;
  expect(draft.text).toBe("hellon");
  draft.type("hello你");
  draft.compose(false);
  expect(draft.text).toBe("你");
});

test("a retry after a failure has the same uuid; the same text sent later has a new one", async () => {
  const { draft, sent, answer } = openDraft();
  for (const hasGone of [false, true, true]) {
    draft.type("hello");
    const sending = draft.send();
    answer(hasGone);
    await sending;
  }
  const [first, again, later] = sent.map(([, , uuid]) => uuid);
  expect(again).toBe(first);
  expect(later).not.toBe(first);
});

test("a line goes to the receiver at the time of the tap; if he has left, the next one goes to everybody", async () => {
  const { draft, dataModel, sent, answer } = openDraft();
  dataModel.members.setUserInfo("8", { nick: "Ben" });
  draft.type("hello");
  const sending = draft.send();
  dataModel.removeMember("8");
  answer(true);
  await sending;
  expect(sent).toEqual([["hello", "8", expect.any(String)]]);
  expect(KVToast.current?.text).toBe("Ben Leave meeting");
  expect(draft.receiverUid).toBe("0");
  KVToast.loadingDismiss();
});

test("what the user has typed on for a member who has left does not go to everybody", async () => {
  const { draft, dataModel, answer } = openDraft();
  draft.type("hello");
  const sending = draft.send();
  draft.type("hello, dear");
  dataModel.removeMember("8");
  answer(true);
  await sending;
  expect([draft.text, draft.receiverUid]).toEqual([", dear", "8"]);
  KVToast.loadingDismiss();
});

test.each([
  ["half a sentence", "8"],
  ["", everybody],
])("after the user has left the chat with the text '%s', the receiver is %s", (text, receiver) => {
  const { draft } = openDraft();
  draft.type(text);
  draft.leave();
  expect([draft.text, draft.receiverUid]).toEqual([text, receiver]);
});

test("if the chat closes in the middle of a word that is being sent, the next text is for everybody", async () => {
  const { draft, answer } = openDraft();
  draft.compose(true);
  draft.type("hello");
  const sending = draft.send();
  draft.leave();
  answer(true);
  await sending;
  expect([draft.text, draft.receiverUid]).toEqual(["", everybody]);
});

test("a text that was sent to one member in vain stays for him, although it was begun for everybody", async () => {
  const { draft, answer } = openDraft();
  draft.choose(everybody);
  draft.type("hello");
  draft.writeTo("8");
  const sending = draft.send();
  draft.leave();
  answer(false);
  await sending;
  expect([draft.text, draft.receiverUid]).toEqual(["hello", "8"]);
});

test("a text for one member is not kept for the next one, but a text for everybody is", () => {
  const { draft } = openDraft();
  draft.choose(everybody);
  draft.type("hello all");
  for (const uid of ["8", "9"]) draft.writeTo(uid);
  expect([draft.text, draft.receiverUid]).toEqual(["hello all", "9"]);
  draft.leave();
  expect(draft.receiverUid).toBe(everybody);
  draft.writeTo("9");
  draft.type("hello all, but not 8");
  draft.writeTo("9");
  expect(draft.text).toBe("hello all, but not 8");
  draft.writeTo("8");
  expect([draft.text, draft.receiverUid]).toEqual(["", "8"]);
});
