import { expect, test } from "vitest";
import { KVToast } from "../../../core/KVToast";
import { KVLocaleManager } from "../../../core/texts/KVLocaleManager";
import { CommonDataModel } from "../state/CommonDataModel";
import { ChatDraft } from "./ChatDraft";

/** A draft to the member 8, whose lines wait until the test lets them go out or fail. */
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
  const draft = new ChatDraft({ dataModel, imMessageBaseModel: { send } }, "8");
  return { draft, dataModel, sent, answer: (hasGone: boolean) => answer(hasGone) };
}

test.each([
  ["nothing was typed since", "hello", true, ""],
  ["more was typed since", "hello, and $& more", true, ", and $& more"],
  ["another text was begun since", "to say hello", true, "to say hello"],
  ["it was changed since", "hallo", true, "hallo"],
  ["it has not gone out", "hello, and more", false, "hello, and more"],
])("after a line of which %s", async (_, typed, hasGone, left) => {
  const { draft, answer } = openDraft();
  draft.type("hello");
  const sending = draft.send();
  draft.type(typed);
  answer(hasGone);
  await sending;
  expect(draft.text).toBe(left);
});

test("what is being composed stays untouched until it is there", async () => {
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

test("what is sent again after a failure is the same line; the same words later are another one", async () => {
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

test("a line goes to whom it was for at the tap; when he has left, the next one is for everybody", async () => {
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
