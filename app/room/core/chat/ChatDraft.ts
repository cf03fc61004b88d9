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

/** What somebody is writing in one visit of the chat, and to whom. */
export class ChatDraft {
  text = "";
  /** An input method still composes characters, which must not be touched. */
  isComposing = false;
  /** What has gone out and still stands in the text. */
  private sent = "";
  /** What was sent last and seems not to have gone out. Perhaps only the answer is lost. */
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

  /** Sends what stands there now to whom is chosen now, whatever is typed or chosen meanwhile. */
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

  /** What was typed since the tap stays, and so does a text that was begun anew. */
  private takeAway(sent: string): void {
    this.sent += sent;
    if (this.isComposing || !this.sent) return;
    if (this.text.startsWith(this.sent)) this.text = this.text.slice(this.sent.length);
    this.sent = "";
  }
}
