import { observer } from "mobx-react-lite";
import { type CSSProperties, useEffect, useLayoutEffect, useRef } from "react";
import { KVMeetingRoomUtil } from "../core/KVMeetingRoomUtil";
import { useRoomController } from "../core/RoomProvider";
import { KVMediaWidget } from "./KVMediaWidget";
import { OwnVideo } from "./OwnVideo";
import { receiveVideos } from "./receiveVideos";
import { turnByWheel } from "./turnByWheel";
import type { VideoPages } from "./VideoPages";
import styles from "./VideoPagesView.module.css";

/**
 * Members in pages that the user can turn. Videos are moved by styles alone: moving them in the DOM would make them
 * flicker.
 */
export const VideoPagesView = observer(function VideoPagesView({ videoPages }: { videoPages: VideoPages }) {
  const { dataModel, exit } = useRoomController();
  const scroller = useRef<HTMLDivElement>(null);
  const { axis, page, pages, nearPages, step } = videoPages;
  const { width, height } = videoPages.pageSize;
  const [side, scrolled] = axis === "x" ? (["width", "scrollLeft"] as const) : (["height", "scrollTop"] as const);
  /** Texts at the edges move to make room for the bars. */
  const bars = dataModel.isHoverShowing
    ? {
        "--topBar": `${KVMeetingRoomUtil.topBarHeight() + 5}px`,
        "--bottomBar": `${KVMeetingRoomUtil.bottomBarHeight}px`,
      }
    : { "--topBar": "0px", "--bottomBar": "0px" };

  useEffect(() => videoPages.followMembers(), [videoPages]);
  useEffect(
    () =>
      receiveVideos(
        () => videoPages.videos,
        () => exit.isLeavingRoom,
      ),
    [videoPages, exit],
  );
  useEffect(() => (scroller.current ? turnByWheel(scroller.current, axis) : undefined), [axis]);
  useLayoutEffect(() => {
    const { current } = scroller;
    // Only if the position differs: after a swipe, the finger may already be moving on to the next page.
    if (current && Math.round(current[scrolled] / step) !== page) current[scrolled] = page * step;
  }, [page, step, scrolled]);

  return (
    <div className={styles.view} data-axis={axis} style={bars as CSSProperties}>
      <div
        ref={scroller}
        className={styles.scroller}
        onScroll={({ currentTarget }) => videoPages.scrolledTo(Math.round(currentTarget[scrolled]) / step)}
      >
        <div className={styles.pages} style={{ width, height, [side]: pages.length * step }}>
          {nearPages.map((page) => (
            <KVMediaWidget key={page} videoPages={videoPages} page={page} />
          ))}
          <OwnVideo {...videoPages.ownCell} />
        </div>
      </div>
      {pages.length > 1 && (
        <div
          className={styles.thumb}
          style={{
            [side]: `${100 / pages.length}%`,
            translate: axis === "x" ? `${page * 100}% 0` : `0 ${page * 100}%`,
          }}
        />
      )}
    </div>
  );
});
