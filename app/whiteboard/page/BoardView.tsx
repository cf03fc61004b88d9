import { observer } from "mobx-react-lite";
import { KVStatusButton } from "../../components/buttons/KVStatusButton";
import { getLocale } from "../../core/texts/KVLocale";
import type { RoomWhiteboard } from "../session/RoomWhiteboard";
import styles from "./WhiteBoardWidget.module.css";

export interface WhiteBoardProps {
  board: RoomWhiteboard;
  /** The button that stops the share. Whoever only looks on has it too. */
  onFinished: () => void;
  /** The button that leaves the meeting. */
  onCloseMeeting: () => void;
}

export const BoardView = observer(function BoardView({ board, onFinished, onCloseMeeting }: WhiteBoardProps) {
  return (
    <div className={styles.board}>
      <p>{board.session?.pageId}/5</p>
      <KVStatusButton title={getLocale("Wb_stop_play")} onTap={onFinished} />
      <KVStatusButton
        className={styles.leave}
        picture="livingRoom/navbar_close"
        label={getLocale("Meeting_exit")}
        width={30}
        height={30}
        onTap={onCloseMeeting}
      />
    </div>
  );
});
