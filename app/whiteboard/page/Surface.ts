import { autorun, reaction } from "mobx";
import { onLifeCycle } from "../../platform/lifeCycle";
import { inLayers, KVPainter, prepareCanvas } from "../board/KVPainter";
import { pointsIn } from "../board/KVSvgPainter";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import { type Drawing, isWriting } from "../board/Paint";
import { distanceOf, isHit } from "../board/strokes";
import { boardWidth, type Point, WBUtil } from "../board/WBUtil";
import type { BoardSession } from "../session/BoardSession";
import type { RoomWhiteboard } from "../session/RoomWhiteboard";
import { followHand, type Gesture, type Hand } from "./followHand";
import { LiveStroke } from "./LiveStroke";
import { mayChange } from "./mayChange";

/** The line width of rectangles, in pixels. */
const areaWidth = 1;
/** How far from a stroke the eraser still hits it, in pixels. */
const eraserReach = 10;

/** The drawing area of a session: shows the strokes of its page and handles drawing and erasing. */
export class Surface {
  private readonly hand: Hand;
  private readonly stops: (() => void)[];

  constructor(
    private readonly board: RoomWhiteboard,
    private readonly session: BoardSession,
    private readonly settings: KVWBSettingModel,
    finished: HTMLCanvasElement,
    private readonly live: HTMLCanvasElement,
  ) {
    const painter = new KVPainter(finished, session.acts.ownUid);
    this.hand = followHand(live, (point) => this.begin(point));
    this.stops = [
      () => this.hand.stop(),
      // Once a frame: if each of many small changes drew the page anew, the host could not even forbid them.
      autorun(() => painter.paint(this.strokes, WBUtil.area), { scheduler: requestAnimationFrame }),
      // A stroke belongs to the page and the size on which it was started.
      reaction(
        () => [session.pageId, WBUtil.paintWidth, WBUtil.paintHeight],
        () => this.hand.lift("end"),
      ),
      reaction(
        () => board.mayDraw,
        (mayDraw) => !mayDraw && this.hand.lift("cancel"),
      ),
      onLifeCycle((state) => {
        this.hand.lift("end");
        // The browser may close a hidden page without notice.
        if (state === "inactive") session.save();
      }),
    ];
  }

  dispose(): void {
    for (const stop of this.stops) stop();
  }

  private get strokes(): Drawing[] {
    const { acts, drawings } = this.session;
    return inLayers(drawings, this.settings.currentTool, acts.ownUid);
  }

  private begin(point: Point): Gesture | undefined {
    const { board, session, settings } = this;
    const { currentTool, lineColor, areaColor, lineWidth } = settings;
    if (currentTool === "text" || !session.isReady || !mayChange(board)) return undefined;
    if (currentTool === "eraser") {
      this.erase(point);
      return undefined;
    }
    settings.change({ isToolbarOpen: false });
    const { area } = WBUtil;
    const { pageId } = session;
    const pen =
      currentTool === "pencil"
        ? ({ kind: "line", color: lineColor, width: lineWidth } as const)
        : ({ kind: "rectangle", color: areaColor, width: areaWidth } as const);
    let timeStamp: number | undefined;
    return new LiveStroke(prepareCanvas(this.live, area, devicePixelRatio), area, pen, point, (stroke) => {
      timeStamp ??= session.nextTimeStamp();
      session.add(stroke, pageId, timeStamp);
    });
  }

  /**
   * Removes one of the user's strokes around this point that the service has confirmed: the one whose line is nearest, so
   * that a frame stays when the user taps on something in it. Among lines under the finger, the newest is removed.
   */
  private erase(point: Point): void {
    const { session, settings } = this;
    const { acts, drawings } = session;
    const { area } = WBUtil;
    const at = WBUtil.toBoard(point, area);
    const reach = settings.lineWidth + (eraserReach * boardWidth) / area.width;
    let hit: Drawing | undefined;
    let nearest = Number.POSITIVE_INFINITY;
    for (const drawing of drawings) {
      if (drawing.uid !== acts.ownUid || !acts.isHeard(drawing) || isWriting(drawing.content)) continue;
      const points = pointsIn(drawing);
      if (!isHit(points, at, reach)) continue;
      const distance = Math.max(reach / 2, distanceOf(points, at));
      if (distance > nearest) continue;
      hit = drawing;
      nearest = distance;
    }
    if (hit) session.remove(hit);
  }
}
