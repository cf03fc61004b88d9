import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { KVToast } from "../../core/KVToast";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { NetUtil } from "../../core/phone/NetUtil";
import { getLocale } from "../../core/texts/KVLocale";
import { KVWBSettingModel } from "../board/KVWBSettingModel";
import type { BoardSession } from "../session/BoardSession";
import type { RoomWhiteboard } from "../session/RoomWhiteboard";
import styles from "./BoardPage.module.css";
import { KVWBPaint } from "./KVWBPaint";
import { mayChange } from "./mayChange";
import { OperationWidget } from "./OperationWidget";
import { saveBoard } from "./saveBoard";
import { TextEntry } from "./TextEntry";
import { TextLayer } from "./TextLayer";
import { WBSwitchWBWidget } from "./WBSwitchWBWidget";

export interface BoardPageProps {
  board: RoomWhiteboard;
  session: BoardSession;
}

/** A session's board with its tools. */
export const BoardPage = observer(function BoardPage({ board, session }: BoardPageProps) {
  const { stack } = usePushedPage();
  const [settings] = useState(() => new KVWBSettingModel());
  const [entry] = useState(() => new TextEntry(session, settings, stack));
  const { acts, pageId } = session;

  useEffect(
    () =>
      reaction(
        () => board.mayDraw,
        (mayDraw) => {
          if (mayDraw) return;
          entry.close("drop");
          KVToast.show(getLocale("Wb_no_permission"));
        },
      ),
    [board, entry],
  );
  useEffect(
    () =>
      reaction(
        () => session.pageId,
        () => entry.close("keep"),
      ),
    [session, entry],
  );
  useEffect(() => () => entry.close("keep"), [entry]);

  const undo = () => {
    const newest = acts.undoList(session.pageId).at(-1);
    if (!NetUtil.hasNetwork()) KVToast.show(getLocale("Sign_bad_network"), { duration: 1 });
    else if (newest) session.undo(newest);
  };
  return (
    <>
      <div className={styles.drawings} style={{ top: -entry.lift }}>
        <KVWBPaint
          board={board}
          session={session}
          settings={settings}
          onTap={(event) => {
            if (settings.currentTool === "text" && session.isReady && mayChange(board)) entry.open(event);
          }}
        />
        <TextLayer
          session={session}
          settings={settings}
          writing={entry.box}
          onErase={(text) => {
            if (mayChange(board)) session.remove(text);
          }}
        />
      </div>
      <WBSwitchWBWidget board={board} session={session} />
      {board.mayDraw && session.isReady && (
        <OperationWidget
          settings={settings}
          canUndo={acts.undoList(pageId).length > 0}
          onUndo={undo}
          onSave={() => void saveBoard(session, settings, stack)}
        />
      )}
    </>
  );
});
