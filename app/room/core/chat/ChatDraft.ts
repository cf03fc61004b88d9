import { makeAutoObservable } from "mobx";
import { KVToast } from "../../../core/KVToast";
import { getLocale } from "../../../core/texts/KVLocale";
import { newId } from "../../../platform/newId";
import type { CommonDataModel } from "../state/CommonDataModel";
import type { IMMessageBaseModel } from "./IMMessageBaseModel";
import { everybody } from "./KVIMContentBean";

interface Room {
  readonly dataModel: CommonDataModel;
  readonly imMessageBaseModel: Pick<IMMessageBaseModel, "send">;
}

/** The text that the user is writing, and its receiver. It lasts as long as the chat page is open. */
export class ChatDraft {
  text = "";
  /** An input method is composing characters, so the text must not be changed. */
  isComposing = false;
  /** Sent, but not yet removed from the text. */
  private sent = "";
  /** The last message, if sending failed. It may have arrived, with only the answer lost. */
  private failed: { text: string; receiverUid: string; uuid: string } | undefined;

  constructor(
    private readonly room: Room,
    public receiverUid = everybody,
  ) {
    makeAutoObservable(this, {}, { name: "ChatDraft", deep: false });
  }

  type(text: string): void {
    this.text = text;
  }

  choose(receiverUid: string): void {
    this.receiverUid = receiverUid;
  }

  compose(isComposing: boolean): void {
    this.isComposing = isComposing;
    if (!isComposing) this.takeAway("");
  }

  /** Sends the current text to the current receiver, even if the user changes them meanwhile. */
  async send(): Promise<void> {
    const { text, receiverUid, room, failed } = this;
    const isSentAnew = failed?.text === text && failed.receiverUid === receiverUid;
    const uuid = isSentAnew ? failed.uuid : newId();
    const hasGone = await room.imMessageBaseModel.send(text, receiverUid, uuid);
    this.failed = hasGone ? undefined : { text, receiverUid, uuid };
    if (!hasGone) return;
    this.takeAway(text);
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
