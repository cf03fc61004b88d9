import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import type { BoardSession } from "../session/BoardSession";
import type { RoomWhiteboard } from "../session/RoomWhiteboard";
import styles from "./BoardPage.module.css";
import { Surface } from "./Surface";

interface KVWBPaintProps {
  board: RoomWhiteboard;
  session: BoardSession;
  settings: KVWBSettingModel;
  /** Called when the user taps the board. The point is in the window, not in the frame. */
  onTap: (event: { clientX: number; clientY: number }) => void;
}

/** The finished strokes of the page, and above them the stroke that the user is drawing. */
export const KVWBPaint = observer(function KVWBPaint({ board, session, settings, onTap }: KVWBPaintProps) {
  const finished = useRef<HTMLCanvasElement>(null);
  const live = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    if (!finished.current || !live.current) return;
    const surface = new Surface(board, session, settings, finished.current, live.current);
    return () => surface.dispose();
  }, [board, session, settings]);
  return (
    <>
      <canvas ref={finished} className={styles.canvas} aria-hidden />
      <canvas ref={live} className={`${styles.canvas} ${styles.hand}`} aria-hidden onClick={onTap} />
    </>
  );
});
