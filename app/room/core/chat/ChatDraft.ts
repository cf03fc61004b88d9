import { makeAutoObservable } from "mobx";
import { KVToast } from "../../../core/KVToast";
import { getLocale } from "../../../core/texts/KVLocale";
import { newId } from "../../../platform/newId";
import type { CommonDataModel } from "../state/CommonDataModel";
import { everybody } from "./KVIMContentBean";

/** The text that the user is writing, and its receiver. The text is kept while he looks at another page. */
export class ChatDraft {
  text = "";
  receiverUid = everybody;
  /** An input method is composing characters, so the text must not be changed. */
  isComposing = false;
  /** The receiver when the user last typed, or the one that he has chosen since. */
  private writtenFor = everybody;
  /** He has left the chat, and has not typed or chosen since. */
  private hasLeft = false;
  /** Sent, but not yet removed from the text. */
  private sent = "";
  /** The last message, if sending failed. It may have arrived, with only the answer lost. */
  private failed: { text: string; receiverUid: string; uuid: string } | undefined;

  constructor(
    private readonly room: { readonly dataModel: CommonDataModel },
    private readonly chat: { send(text: string, receiverUid: string, uuid: string): Promise<boolean> },
  ) {
    makeAutoObservable(this, {}, { name: "ChatDraft", deep: false });
  }

  type(text: string): void {
    this.text = text;
    this.choose(this.receiverUid);
  }

  choose(receiverUid: string): void {
    this.receiverUid = receiverUid;
    this.writtenFor = receiverUid;
    this.hasLeft = false;
  }

  /** The user opens the chat with one member. A text for another one must not go to him; one for everybody may. */
  writeTo(uid: string): void {
    if (![everybody, uid].includes(this.writtenFor)) this.text = "";
    this.receiverUid = uid;
    this.hasLeft = false;
  }

  /** The user has left the chat. What he has begun to write stays for whom it is; the next text is for everybody. */
  leave(): void {
    // Browsers do not tell that a composition has ended if its field has gone.
    this.compose(false);
    this.choose(this.text ? this.writtenFor : everybody);
    this.hasLeft = true;
  }

  compose(isComposing: boolean): void {
    this.isComposing = isComposing;
    if (!isComposing) this.takeAway("");
  }

  /** Sends the current text to the current receiver, even if the user changes them meanwhile. */
  async send(): Promise<void> {
    const { text, receiverUid, room, chat, failed } = this;
    const isSentAnew = failed?.text === text && failed.receiverUid === receiverUid;
    const uuid = isSentAnew ? failed.uuid : newId();
    const hasGone = await chat.send(text, receiverUid, uuid);
    this.failed = hasGone ? undefined : { text, receiverUid, uuid };
    if (!hasGone) return;
    this.takeAway(text);
    if (this.hasLeft && !this.text) this.choose(everybody);
    const { members } = room.dataModel;
    if (receiverUid === everybody || members.getUser(receiverUid)) return;
    KVToast.show(`${members.profileOf(receiverUid).userName} ${getLocale("Meeting_exit")}`, { gravity: 2 });
    if (this.receiverUid === receiverUid) this.choose(everybody);
  }

  /** Removes only the sent text: what the user typed after the tap stays, and so does a new text. */
  private takeAway(sent: string): void {
    this.sent += sent;
    if (this.isComposing || !this.sent) return;
    if (this.text.startsWith(this.sent)) this.text = this.text.slice(this.sent.length);
    this.sent = "";
  }
}
