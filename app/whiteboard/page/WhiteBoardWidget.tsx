import { observer } from "mobx-react-lite";
import { type ComponentType, useEffect, useState } from "react";
import { KVStatusButton } from "../../components/buttons/KVStatusButton";
import { FadingCircle } from "../../components/motion/FadingCircle";
import { useInert } from "../../components/motion/useInert";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import { WBLogger } from "../board/WBLogger";
import { WBUtil } from "../board/WBUtil";
import type { RoomWhiteboard } from "../session/RoomWhiteboard";
import type { BoardPageProps } from "./BoardPage";
import styles from "./WhiteBoardWidget.module.css";

interface WhiteBoardProps {
  board: RoomWhiteboard;
  /** While the room's bars cover the board, it takes no touches and hides its own controls. */
  isUnderBars: boolean;
  /** Called by the button that shows the room's bars. */
  onBars: () => void;
  /** What is new behind that button; marked by a red point. Empty if nothing is. */
  news?: string;
  /** Called by the button that stops the share. Viewers have it too. */
  onFinished: () => void;
  /** Called by the button that leaves the meeting. */
  onCloseMeeting: () => void;
}

/** The whiteboard over the whole room: the drawing area in the middle, with its controls. */
export const WhiteBoardWidget = observer(function WhiteBoardWidget(props: WhiteBoardProps) {
  const { board, isUnderBars, onBars, news = "", onFinished, onCloseMeeting } = props;
  const Insides = useInsides();
  const { session } = board;
  const { paintLeftMargin: left, paintTopMargin: top, area } = WBUtil;
  const isReady = Insides && session?.hasHistory;
  return (
    <div className={styles.board}>
      {/* biome-ignore lint/a11y: it only keeps the board's taps from the room, which handles those beside it */}
      <div
        {...useInert<HTMLDivElement>(isUnderBars)}
        className={styles.area}
        style={{ left, top, ...area }}
        onClick={(event) => event.stopPropagation()}
      >
        {Insides && session && <Insides key={session.sessionId} board={board} session={session} />}
        {!isReady && (
          <div role="status" aria-label={getLocale("Loading")} className={styles.loading}>
            <FadingCircle size={36} color="var(--white_80)" />
          </div>
        )}
        <KVStatusButton
          className={styles.bars}
          picture="livingRoom/ic_more"
          label={`${getLocale("Control_bars")} ${news}`.trim()}
          onTap={onBars}
        />
        {news && <Picture name="livingRoom/icon_livingroom_red_point" size={10} className={styles.news} />}
        {Insides && <KVStatusButton className={styles.stop} title={getLocale("Wb_stop_play")} onTap={onFinished} />}
        <KVStatusButton
          className={styles.leave}
          picture="livingRoom/navbar_close"
          label={getLocale("Meeting_exit")}
          onTap={onCloseMeeting}
        />
      </div>
    </div>
  );
});

/** The board's content, loaded only when needed, so that joining a meeting stays fast. */
let loaded: ComponentType<BoardPageProps> | undefined;

const pauseAfterFailure = 2_000;

/** Retries until it succeeds: the network may be back in a moment. */
function useInsides(): typeof loaded {
  const [View, setView] = useState(() => loaded);
  useEffect(() => {
    if (loaded) return;
    let timer: ReturnType<typeof setTimeout>;
    const load = () =>
      import("./BoardPage").then(
        ({ BoardPage }) => {
          loaded = BoardPage;
          setView(() => BoardPage);
        },
        (error) => {
          WBLogger.log(`The whiteboard is not loaded: ${error}`);
          timer = setTimeout(load, pauseAfterFailure);
        },
      );
    void load();
    return () => clearTimeout(timer);
  }, []);
  return View;
}
