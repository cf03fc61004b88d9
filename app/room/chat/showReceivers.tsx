import { observer } from "mobx-react-lite";
import { useState } from "react";
import { OlvyDialog } from "../../components/dialogs/OlvyDialog";
import { LongList } from "../../components/lists/long/LongList";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { frame } from "../../platform/frame/frame";
import type { ChatDraft } from "../core/chat/ChatDraft";
import { everybody } from "../core/chat/KVIMContentBean";
import type { RoomController } from "../core/RoomController";
import type { CommonDataModel } from "../core/state/CommonDataModel";
import styles from "./showReceivers.module.css";

const rowHeight = 44;
const rowsInSight = 4;

interface Choice {
  room: RoomController;
  draft: ChatDraft;
  /** The height of the row below the list, in pixels. */
  above: number;
  onClosed: () => void;
}

export const nameOfReceiver = ({ members }: CommonDataModel, uid: string): string =>
  uid === everybody ? getLocale("Meeting_all") : members.profileOf(uid).userName;

/**
 * Lets the user choose the receiver. Members who join meanwhile are not added, so that no row moves under his finger.
 */
export function showReceivers({ room, draft, above, onClosed }: Choice): void {
  const { dataModel, context } = room;
  const others = dataModel.members.onlineList.filter(({ isSelf, isPhoneUser }) => !isSelf && !isPhoneUser);
  const uids = [everybody, ...others.map(({ userId }) => userId)];
  OlvyDialog.show(
    () => <Receivers uids={uids} draft={draft} dataModel={dataModel} />,
    {
      label: getLocale("Control_receiver"),
      gravity: "bottom",
      width: frame.column,
      margin: `0 0 calc(${above}px + var(--frame-bottom))`,
      barrierColor: "transparent",
      dismissCallBack: onClosed,
    },
    context,
  );
}

interface ReceiversProps {
  uids: readonly string[];
  draft: ChatDraft;
  dataModel: CommonDataModel;
}

const Receivers = observer(function Receivers({ uids, draft, dataModel }: ReceiversProps) {
  const page = usePushedPage();
  /** The height of the list's hidden part, in pixels. */
  const hidden = Math.max(0, uids.length - rowsInSight) * rowHeight;
  const [isAtEnd, setIsAtEnd] = useState(hidden === 0);
  const choose = (uid: string) => {
    page.remove();
    draft.choose(uid);
  };
  return (
    <div className={styles.receivers} style={{ height: uids.length * rowHeight - hidden }}>
      <LongList
        className={isAtEnd ? "" : styles.goesOn}
        // Browsers may stop a fraction of a pixel before the end.
        onScroll={(offset) => setIsAtEnd(offset > hidden - 2)}
        rows={uids}
        keyOf={(uid) => uid}
        draw={(uid) => (
          <button
            type="button"
            className={styles.receiver}
            aria-current={uid === draft.receiverUid || undefined}
            onClick={() => choose(uid)}
          >
            <bdi>{nameOfReceiver(dataModel, uid)}</bdi>
          </button>
        )}
      />
    </div>
  );
});
