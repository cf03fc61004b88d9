import { makeAutoObservable, observable, reaction } from "mobx";
import { KVMessageContentManager } from "../../../../protocol/KVMessageContentManager";
import { textLimits } from "../../../../protocol/textLimits";
import { ContentType, type Message } from "../../../bridges/chatto/messages";
import type { ChatMessageListener } from "../../../bridges/chatto/observers";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVToast } from "../../../core/KVToast";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import type { PageStack } from "../../../core/navigation/PageStack";
import { OneAtATime } from "../../../core/OneAtATime";
import { NetUtil } from "../../../core/phone/NetUtil";
import { LocalStorage } from "../../../core/preferences/LocalStorage";
import { KVMeetingReport } from "../../../core/reports/KVMeetingReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { TimeUtil } from "../../../core/time/TimeUtil";
import type { LivingModeBase } from "../modes/LivingModeBase";
import type { CommonDataModel } from "../state/CommonDataModel";
import { ChatDraft } from "./ChatDraft";
import { IMFactoryHelper } from "./IMFactoryHelper";
import { KeptLines } from "./KeptLines";
import { everybody, type KVIMContentBean } from "./KVIMContentBean";
import { KVIMUtil, type ShownTime } from "./KVIMUtil";

const tag = "IMMessageBase";

/** The preference for showing new lines over the video. */
const popupsWanted = "danmaku";

/** The chat's page on the room's stack. */
export const chatPageName = "roomChat";

interface Room {
  readonly dataModel: CommonDataModel;
  readonly context: PageStack;
  readonly livingMode: LivingModeBase;
}

/** The chat of one room since the user joined, and which lines he has not read. */
export class IMMessageBaseModel implements ChatMessageListener {
  /** The oldest first. */
  readonly imAllContentBeans = observable.array<KVIMContentBean>([], { deep: false });
  /** How many lines the user has seen. Not updated while the chat is open. */
  toUnReadIndex = 0;
  /** Whether new lines are shown over the video. */
  switchPopupView = true;
  readonly sending = new OneAtATime();
  readonly popups = new IMFactoryHelper();
  readonly draft: ChatDraft;
  private lastTip: ShownTime | undefined;

  constructor(private readonly room: Room) {
    this.draft = new ChatDraft(room, this);
    makeAutoObservable(this, {}, { name: "IMMessageBase", deep: false });
  }

  get hasUnReadContent(): boolean {
    return !this.isOpen && this.toUnReadIndex < this.imAllContentBeans.length;
  }

  /** Listens to the room's chat. Returns a function that stops it. */
  listen(): () => void {
    const { room, popups } = this;
    const { roomId } = room.dataModel;
    PortixChatto.addChatServiceMessageListener(this, roomId);
    const kept = new KeptLines(room.dataModel);
    const { lines, seen } = kept.takeEarlier();
    for (const line of lines) this.store(line.senderUid, line.receiverUid, line.content, line.timestamp);
    this.toUnReadIndex = seen;
    unawaited(
      LocalStorage.getBool(popupsWanted, true).then((isOn) => this.switchPopups(isOn)),
      tag,
    );
    const stops = [
      reaction(
        () => {
          const { length } = this.imAllContentBeans;
          return { length, seen: this.hasUnReadContent ? this.toUnReadIndex : length };
        },
        ({ seen }) => kept.keep(this.imAllContentBeans, seen),
        { fireImmediately: true },
      ),
      reaction(
        () => this.isOpen,
        (isOpen) => (isOpen ? this.openPage() : this.leavePage()),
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
   * Sends a text to everybody, or to one member. Returns whether it was sent; if not, the user has been told why. It
   * may have arrived all the same: a retry with the same `uuid` is not delivered twice.
   */
  async send(text: string, receiverUid: string, uuid: string): Promise<boolean> {
    const isSent = await this.sending.run(async () => {
      const { roomId, self } = this.room.dataModel;
      const refusal =
        refusalBefore(text) ??
        (await KVIMUtil.isValidContent(text)) ??
        (await KVIMUtil.sendTextMessage({ uuid, msg: text, receiverRoomId: roomId, receiverUid }));
      if (refusal !== undefined) {
        KVToast.show(refusal, { gravity: 2 });
        return false;
      }
      // Added only now: all earlier lines have arrived, so everybody sees the same order.
      const isAllSeen = !this.hasUnReadContent;
      this.store(self.userId, receiverUid, text);
      if (isAllSeen && !this.isOpen) this.markSeen();
      KVMeetingReport.reportChatSendClick({ toEveryOne: receiverUid === everybody });
      return true;
    });
    return isSent ?? false;
  }

  /** Saved for all later meetings, too. */
  setPopupViewVisible(isVisible: boolean): void {
    this.switchPopups(isVisible);
    unawaited(LocalStorage.setBool(popupsWanted, isVisible), tag);
  }

  private get isOpen(): boolean {
    return this.room.context.find(chatPageName) !== undefined;
  }

  private store(senderUid: string, receiverUid: string, content: string, timestamp = Date.now()): KVIMContentBean {
    const tipTime = KVIMUtil.getTipTime(timestamp, this.lastTip);
    if (tipTime) this.lastTip = { timestamp, nextDay: TimeUtil.getNextMidnight(timestamp) };
    const index = this.imAllContentBeans.length;
    const line = { index, senderUid, receiverUid, content, timestamp, tipTime };
    this.imAllContentBeans.push(line);
    return line;
  }

  private openPage(): void {
    this.popups.clearMessage();
    this.draft.open();
  }

  private leavePage(): void {
    this.markSeen();
    this.draft.leave();
  }

  private markSeen(): void {
    this.toUnReadIndex = this.imAllContentBeans.length;
  }

  private switchPopups(isOn: boolean): void {
    this.switchPopupView = isOn;
    if (!isOn) this.popups.clearMessage();
  }
}

/** The checks that need no request. Returns why the text cannot be sent. */
function refusalBefore(text: string): string | undefined {
  const { length } = text.trim();
  if (length === 0) return getLocale("IM_Send_Content_Empty");
  if (length > textLimits.chatText) return getLocale("IM_Send_Content_limit");
  return NetUtil.hasNetwork() ? undefined : getLocale("Sign_bad_network");
}
