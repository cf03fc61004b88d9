import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { LongList } from "../../components/lists/long/LongList";
import type { LongListHandle } from "../../components/lists/long/LongListProps";
import { KVChatRefreshList } from "../../components/lists/refresh/KVChatRefreshList";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import type { Page, PageStack } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { standUpright } from "../../platform/frame/orientation";
import { ChatWindow } from "../core/chat/ChatWindow";
import { chatPageName } from "../core/chat/IMMessageBaseModel";
import type { KVIMContentBean } from "../core/chat/KVIMContentBean";
import { useRoomController } from "../core/RoomProvider";
import { ChatInput } from "./ChatInput";
import styles from "./KVIMChatContainerWidget.module.css";
import { KVIMChatSettingWidget } from "./KVIMChatSettingWidget";
import { KVIMMessageItemWidget } from "./KVIMMessageItemWidget";

/** Opens the chat, or returns to it if it is already open. */
export function openRoomChat(_: object, context: PageStack): Page | undefined {
  if (context.find(chatPageName)) {
    context.popUntil(chatPageName);
    return undefined;
  }
  const lieDownAgain = standUpright();
  return {
    name: chatPageName,
    draw: () => <KVIMChatContainerWidget />,
    dispose: lieDownAgain,
  };
}

const KVIMChatContainerWidget = observer(function KVIMChatContainerWidget() {
  const { context } = useRoomController();
  const openSettings = () => context.push({ draw: () => <KVIMChatSettingWidget /> });
  return (
    <KVPage
      title={getLocale("Meeting_chat")}
      actions={<AppBarButton onTap={openSettings}>{getLocale("Sign_login_setting")}</AppBarButton>}
      foot={<ChatInput />}
      className={styles.content}
    >
      <ChatLines />
    </KVPage>
  );
});

const ChatLines = observer(function ChatLines() {
  const { imMessageBaseModel, dataModel } = useRoomController();
  const [window] = useState(
    () => new ChatWindow(imMessageBaseModel.imAllContentBeans, imMessageBaseModel.toUnReadIndex),
  );
  useEffect(() => window.follow(), [window]);

  const { shown } = window;
  const { rows, aim, hasEarlier, hasLater } = shown;
  const list = useRef<LongListHandle>(null);
  useLayoutEffect(() => {
    if (shown.aim === "end") list.current?.scrollToEnd();
    else if (shown.aim !== undefined) list.current?.scrollToRow(shown.aim);
  }, [shown]);

  const newest = aim === "end" ? rows.at(-1) : undefined;
  const { self, members } = dataModel;
  const spoken = ({ senderUid, receiverUid, content }: KVIMContentBean) => {
    const note = receiverUid === self.userId ? ` ${getLocale("IM_Chat_To_You")}` : "";
    return `${members.profileOf(senderUid).userName}${note}: ${content}`;
  };
  return (
    <>
      <KVChatRefreshList
        {...(hasEarlier && { onRefresh: () => closeKeyBoard(() => window.loadPreData()) })}
        {...(hasLater && { onLoad: () => closeKeyBoard(() => window.loadMoreData()) })}
      >
        <LongList
          ref={list}
          rows={rows}
          keyOf={({ index }) => String(index)}
          draw={(line) => <KVIMMessageItemWidget line={line} />}
          label={getLocale("Meeting_chat")}
          startAt={typeof aim === "number" ? aim : 0}
          followsEnd={!hasLater}
          growsUpwards
        />
      </KVChatRefreshList>
      {/* A live region of its own: on the list it would also read out lines that scroll in. */}
      <div aria-live="polite" className={styles.spoken}>
        {newest && newest.senderUid !== self.userId && <p key={newest.index} data-line={spoken(newest)} />}
      </div>
    </>
  );
});

/** Closes the keyboard first: a user who loads more lines wants to read. */
function closeKeyBoard(thenLoad: () => void): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLTextAreaElement) focused.blur();
  thenLoad();
}
