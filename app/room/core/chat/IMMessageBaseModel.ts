import { makeAutoObservable, observable, reaction } from "mobx";
import { KVMessageContentManager } from "../../../../protocol/KVMessageContentManager";
import { ContentType, type Message } from "../../../bridges/chatto/messages";
import type { ChatMessageListener } from "../../../bridges/chatto/observers";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVToast } from "../../../core/KVToast";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import type { PageStack } from "../../../core/navigation/PageStack";
import { NetUtil } from "../../../core/phone/NetUtil";
import { LocalStorage } from "../../../core/preferences/LocalStorage";
import { KVMeetingReport } from "../../../core/reports/KVMeetingReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { TimeUtil } from "../../../core/time/TimeUtil";
import type { LivingModeBase } from "../modes/LivingModeBase";
import type { CommonDataModel } from "../state/CommonDataModel";
import { IMFactoryHelper } from "./IMFactoryHelper";
import { everybody, type KVIMContentBean } from "./KVIMContentBean";
import { KVIMUtil, type ShownTime } from "./KVIMUtil";

const tag = "IMMessageBase";
const longestText = 500;

/** The preference that says whether new lines come up over the picture. */
const popupsWanted = "danmaku";

/** The chat's page on the room's stack. */
export const chatPageName = "roomChat";

interface Room {
  readonly dataModel: CommonDataModel;
  readonly context: PageStack;
  readonly livingMode: LivingModeBase;
}

/** All that was said in one room, since the user came in, and what of it is new to him. */
export class IMMessageBaseModel implements ChatMessageListener {
  /** The oldest stands first. */
  readonly imAllContentBeans = observable.array<KVIMContentBean>([], { deep: false });
  /** How many lines the user has seen. It stands still while the chat is open. */
  toUnReadIndex = 0;
  /** New lines come up over the picture. */
  switchPopupView = true;
  /** A line of the user's own is under way. */
  isSending = false;
  readonly popups = new IMFactoryHelper();
  private lastTip: ShownTime | undefined;

  constructor(private readonly room: Room) {
    makeAutoObservable(this, {}, { name: "IMMessageBase", deep: false });
  }

  get hasUnReadContent(): boolean {
    return !this.isOpen && this.toUnReadIndex < this.imAllContentBeans.length;
  }

  /** Hears what is said in the room. The answer ends it. */
  listen(): () => void {
    const { room, popups } = this;
    const { roomId } = room.dataModel;
    PortixChatto.addChatServiceMessageListener(this, roomId);
    unawaited(
      LocalStorage.getBool(popupsWanted, true).then((isOn) => this.switchPopups(isOn)),
      tag,
    );
    const stops = [
      reaction(
        () => this.isOpen,
        (isOpen) => (isOpen ? popups.clearMessage() : this.markSeen()),
      ),
      reaction(
        () => room.livingMode.needIMPopupWindow && room.dataModel.isAppShown && this.switchPopupView,
        (runs) => (runs ? popups.onResume() : popups.stopTimer()),
        { fireImmediately: true },
      ),
    ];
    return () => {
      for (const stop of stops) stop();
      popups.stopTimer();
      PortixChatto.removeChatServiceMessageListener(this, roomId);
    };
  }

  afterReceivingMessage({ sender, chatContent }: Message): void {
    if (chatContent?.dataType !== ContentType.Signal) {
      KVLogger.logDebug("Dropped a message that is no chat line", tag);
      return;
    }
    const { content = "", user } = chatContent;
    const text = KVMessageContentManager.parseContent(content);
    if (text === undefined) {
      KVLogger.logError(`Dropped a chat line that cannot be read, of ${content.length} characters`, tag);
      return;
    }
    const ownUid = this.room.dataModel.self.userId;
    if (user && user.id !== ownUid) return;
    const line = this.store(sender?.id ?? "", user ? ownUid : everybody, text);
    if (!this.isOpen && this.switchPopupView) this.popups.add(line);
  }

  /**
   * Says something to everybody, or to one member alone. Answers whether it has gone out; if not, the user has been told
   * why. It may have been heard all the same: with the same `uuid` it is not said twice.
   */
  async send(text: string, receiverUid: string, uuid: string): Promise<boolean> {
    if (this.isSending) return false;
    this.setSending(true);
    try {
      const { roomId, self } = this.room.dataModel;
      const refusal =
        refusalBefore(text) ??
        (await KVIMUtil.isValidContent(text)) ??
        (await KVIMUtil.sendTextMessage({ uuid, msg: text, receiverRoomId: roomId, receiverUid }));
      if (refusal !== undefined) {
        KVToast.show(refusal, { gravity: 2 });
        return false;
      }
      // All that was said before it has come by now, so everybody reads the same order.
      const isAllSeen = !this.hasUnReadContent;
      this.store(self.userId, receiverUid, text);
      if (isAllSeen && !this.isOpen) this.markSeen();
      KVMeetingReport.reportChatSendClick({ toEveryOne: receiverUid === everybody });
      return true;
    } finally {
      this.setSending(false);
    }
  }

  /** Holds from now on, in every room. */
  setPopupViewVisible(isVisible: boolean): void {
    this.switchPopups(isVisible);
    unawaited(LocalStorage.setBool(popupsWanted, isVisible), tag);
  }

  private get isOpen(): boolean {
    return this.room.context.find(chatPageName) !== undefined;
  }

  private store(senderUid: string, receiverUid: string, content: string): KVIMContentBean {
    const timestamp = Date.now();
    const tipTime = KVIMUtil.getTipTime(timestamp, this.lastTip);
    if (tipTime) this.lastTip = { timestamp, nextDay: TimeUtil.getNextMidnight(timestamp) };
    const index = this.imAllContentBeans.length;
    const line = { index, senderUid, receiverUid, content, timestamp, tipTime };
    this.imAllContentBeans.push(line);
    return line;
  }

  private markSeen(): void {
    this.toUnReadIndex = this.imAllContentBeans.length;
  }

  private switchPopups(isOn: boolean): void {
    this.switchPopupView = isOn;
    if (!isOn) this.popups.clearMessage();
  }

  private setSending(isSending: boolean): void {
    this.isSending = isSending;
  }
}

/** What can be said of a text without asking anybody. */
function refusalBefore(text: string): string | undefined {
  const { length } = text.trim();
  if (length === 0) return getLocale("IM_Send_Content_Empty");
  if (length > longestText) return getLocale("IM_Send_Content_limit");
  return NetUtil.hasNetwork() ? undefined : getLocale("Sign_bad_network");
}
