import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { KVBackgroundButton } from "../../components/buttons/KVBackgroundButton";
import { leaveFocus } from "../../components/buttons/leaveFocus";
import { KVTextField } from "../../components/fields/KVTextField";
import { FadingCircle } from "../../components/motion/FadingCircle";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import { isIOS } from "../../platform/device/platformKind";
import { isTouchDevice } from "../../platform/frame/fullScreen";
import { useRoomController } from "../core/RoomProvider";
import styles from "./ChatInput.module.css";
import { nameOfReceiver, showReceivers } from "./showReceivers";

/** The row below the chat: receiver, text field and send button. */
export const ChatInput = observer(function ChatInput() {
  const room = useRoomController();
  const { imMessageBaseModel, dataModel } = room;
  const { draft } = imMessageBaseModel;
  const [isChoosing, setIsChoosing] = useState(false);
  const row = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);

  const choose = () => {
    setIsChoosing(true);
    const above = row.current?.offsetHeight ?? 0;
    showReceivers({ room, draft, above, onClosed: () => setIsChoosing(false) });
  };
  const send = () => {
    if (draft.isComposing) {
      // Most phone keyboards compose each word until a space follows. This ends it, and the keyboard stays open.
      field.current?.blur();
      field.current?.focus({ preventScroll: true });
    }
    void draft.send();
  };
  return (
    <div
      ref={row}
      className={styles.row}
      onCompositionStart={() => draft.compose(true)}
      onCompositionEnd={() => draft.compose(false)}
    >
      <button
        type="button"
        className={styles.receiver}
        aria-label={`${getLocale("Control_receiver")}: ${nameOfReceiver(dataModel, draft.receiverUid)}`}
        aria-haspopup="dialog"
        aria-expanded={isChoosing}
        {...leaveFocus}
        onClick={choose}
      >
        <Picture name={isChoosing ? "livingRoom/arrow_drop_down" : "livingRoom/arrow_drop_up"} size={20} />
        <bdi>{nameOfReceiver(dataModel, draft.receiverUid)}</bdi>
      </button>
      <KVTextField
        ref={field}
        label={getLocale("Control_message")}
        value={draft.text}
        onChanged={(text) => draft.type(text)}
        onFieldSubmitted={send}
        {...(isIOS() && { inputAction: "send" })}
        grows={{ from: 30, to: 50 }}
        textAlign="left"
        showClearButton={false}
        autofocus={!isTouchDevice()}
        className={styles.field}
      />
      <div className={styles.end}>
        {!isIOS() && (
          <KVBackgroundButton
            leavesFocus
            className={styles.send}
            normalBgColor="var(--maintButtonColor)"
            highlightBgColor="var(--maintButtonColor)"
            normalTitleColor="#fff"
            opacity={0.7}
            onTap={send}
          >
            {getLocale("IM_Send")}
          </KVBackgroundButton>
        )}
        {imMessageBaseModel.sending.isBusy && (
          <div role="status" aria-label={getLocale("Loading")} className={styles.sending}>
            <FadingCircle size={20} color="inherit" />
          </div>
        )}
      </div>
    </div>
  );
});
