import { makeAutoObservable } from "mobx";
import { KVToast } from "../../../core/KVToast";
import { getLocale } from "../../../core/texts/KVLocale";
import { newId } from "../../../platform/newId";
import type { CommonDataModel } from "../state/CommonDataModel";
import { everybody } from "./KVIMContentBean";

/** The text that the user is writing, and its receiver. The text is kept while he looks at another page. */
export class ChatDraft {
  text = "";
  /** An input method is composing characters, so the text must not be changed. */
  isComposing = false;
  /** The receiver in the open chat. It does not change by itself, or a text for him could go to everybody. */
  private chosen: string | undefined;
  /** The receiver when the user last typed, chose one or tapped "Send". */
  private writtenFor = everybody;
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

  /** While the chat is closed, a text that was begun stays for whom it is. The next one is for everybody. */
  get receiverUid(): string {
    return this.chosen ?? (this.text ? this.writtenFor : everybody);
  }

  type(text: string): void {
    this.writtenFor = this.receiverUid;
    this.text = text;
  }

  choose(receiverUid: string): void {
    this.chosen = receiverUid;
    this.writtenFor = receiverUid;
  }

  /** The user opens the chat with one member. A text for another one must not go to him; one for everybody may. */
  writeTo(uid: string): void {
    if (![everybody, uid].includes(this.writtenFor)) this.text = "";
    this.chosen = uid;
  }

  /** The chat has opened. */
  open(): void {
    this.chosen = this.receiverUid;
  }

  /** The user has left the chat. */
  leave(): void {
    // Browsers do not tell that a composition has ended if its field has gone.
    this.compose(false);
    this.chosen = undefined;
  }

  compose(isComposing: boolean): void {
    this.isComposing = isComposing;
    if (!isComposing) this.takeAway("");
  }

  /** Sends the current text to the current receiver, even if the user changes them meanwhile. */
  async send(): Promise<void> {
    const { text, receiverUid, room, chat, failed } = this;
    this.writtenFor = receiverUid;
    const isSentAnew = failed?.text === text && failed.receiverUid === receiverUid;
    const uuid = isSentAnew ? failed.uuid : newId();
    const hasGone = await chat.send(text, receiverUid, uuid);
    this.failed = hasGone ? undefined : { text, receiverUid, uuid };
    if (!hasGone) return;
    this.takeAway(text);
    const { members } = room.dataModel;
    if (receiverUid === everybody || members.getUser(receiverUid)) return;
    KVToast.show(`${members.profileOf(receiverUid).userName} ${getLocale("Meeting_exit")}`, { gravity: 2 });
    if (this.receiverUid === receiverUid && !this.text) this.choose(everybody);
  }

  /** Removes only the sent text: what the user typed after the tap stays, and so does a new text. */
  private takeAway(sent: string): void {
    this.sent += sent;
    if (this.isComposing || !this.sent) return;
    if (this.text.startsWith(this.sent)) this.text = this.text.slice(this.sent.length);
    this.sent = "";
  }
}
