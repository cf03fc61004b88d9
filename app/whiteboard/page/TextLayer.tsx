import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { getLocale } from "../../core/texts/KVLocale";
import { contextOf, prepareCanvas } from "../board/KVPainter";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import type { Drawing } from "../board/Paint";
import { type TextBox, TextPainter } from "../board/TextPainter";
import { WBUtil } from "../board/WBUtil";
import { textsIn } from "../board/writings";
import type { BoardSession } from "../session/BoardSession";
import styles from "./BoardPage.module.css";

/** In UTF-16 units, for screen readers. For a very long text of Arabic letters, browsers would need many seconds. */
const longestWords = 5000;

interface TextLayerProps {
  session: BoardSession;
  settings: KVWBSettingModel;
  /** The text that the user is writing. */
  writing: TextBox | undefined;
  onErase: (drawing: Drawing) => void;
}

/** The texts of the page, above all strokes. Painted on a canvas, and repeated as elements for screen readers. */
export const TextLayer = observer(function TextLayer({ session, settings, writing, onErase }: TextLayerProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const { acts, drawings } = session;
  const { area } = WBUtil;
  const loadedFonts = useLoadedFonts();
  // biome-ignore lint/correctness/useExhaustiveDependencies: texts are measured again when a font has loaded.
  const measuring = useMemo(() => new TextPainter(contextOf(document.createElement("canvas"))), [loadedFonts]);
  const texts = textsIn(drawings).map((drawing) => {
    return { drawing, box: measuring.boxOf(drawing, area, drawing.uid === acts.ownUid) };
  });

  // Most changes of a page are strokes, so the texts are only painted again if they differ.
  const boxes = [...texts.map(({ box }) => box), writing].filter((box) => box !== undefined);
  const painted = useRef("");
  useLayoutEffect(() => {
    const picture = boxes.length > 0 ? JSON.stringify([boxes, area, devicePixelRatio, loadedFonts]) : "";
    if (!canvas.current || painted.current === picture) return;
    painted.current = picture;
    const painter = new TextPainter(prepareCanvas(canvas.current, area, devicePixelRatio));
    for (const box of boxes) painter.draw(box);
  });

  const isErasing = settings.currentTool === "eraser";
  return (
    <>
      <canvas ref={canvas} className={styles.canvas} aria-hidden />
      {texts.map(({ drawing, box }) => {
        if (!box) return null;
        const { uid, paintId } = drawing;
        const { x: left, y: top, width, height, lines } = box;
        const place = { left, top, width, height };
        const words = lines.join(" ").slice(0, longestWords);
        return isErasing && uid === acts.ownUid && acts.isHeard(drawing) ? (
          <button
            key={`${uid} ${paintId}`}
            type="button"
            className={styles.text}
            style={place}
            aria-label={`${getLocale("Control_eraser")}: ${words}`}
            onClick={() => onErase(drawing)}
          />
        ) : (
          <p key={`${uid} ${paintId}`} className={styles.text} style={place}>
            {words}
          </p>
        );
      })}
      {writing && <Frame {...writing} />}
    </>
  );
});

/** Changes when a font has loaded, so that texts in a fallback font are painted again. */
function useLoadedFonts(): number {
  const [times, setTimes] = useState(0);
  useEffect(() => {
    const count = () => setTimes((before) => before + 1);
    document.fonts.addEventListener("loadingdone", count);
    return () => document.fonts.removeEventListener("loadingdone", count);
  }, []);
  return times;
}

/** The frame around the text that the user is writing. */
function Frame({ x, y, width, height }: { x: number; y: number; width: number; height: number }) {
  const corners = [
    [0, 0],
    [width, 0],
    [0, height],
    [width, height],
  ];
  return (
    <svg className={styles.frame} style={{ left: x, top: y }} width={width} height={height} aria-hidden>
      <rect width={width} height={height} />
      {corners.map(([cx, cy]) => (
        <circle key={`${cx} ${cy}`} cx={cx} cy={cy} r="2" />
      ))}
    </svg>
  );
}
