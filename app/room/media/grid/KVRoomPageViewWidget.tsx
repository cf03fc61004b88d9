import { observer } from "mobx-react-lite";
import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from "react";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import { OwnVideo } from "../OwnVideo";
import { receiveVideos } from "../receiveVideos";
import { KVMediaWidget } from "./KVMediaWidget";
import styles from "./KVRoomPageViewWidget.module.css";
import { LivingModeUtil } from "./LivingModeUtil";
import { MediaViewModel } from "./MediaViewModel";
import { turnByWheel } from "./turnByWheel";

/**
 * The grid of members, in pages that turn upwards. Videos change their places and layers by styles alone: one that moves
 * in the document would blink.
 */
export const KVRoomPageViewWidget = observer(function KVRoomPageViewWidget() {
  const { dataModel, exit } = useRoomController();
  const [viewModel] = useState(() => new MediaViewModel(dataModel));
  const scroller = useRef<HTMLDivElement>(null);
  const { page, pages, nearPages } = viewModel;
  const { height } = LivingModeUtil.wholePage();
  /** What stands at an edge makes way for the bars. */
  const bars = dataModel.isHoverShowing
    ? {
        "--topBar": `${KVMeetingRoomUtil.topBarHeight() + 5}px`,
        "--bottomBar": `${KVMeetingRoomUtil.bottomBarHeight}px`,
      }
    : { "--topBar": "0px", "--bottomBar": "0px" };

  useEffect(() => viewModel.followMembers(), [viewModel]);
  useEffect(
    () =>
      receiveVideos(
        () => viewModel.videos,
        () => exit.isLeavingRoom,
      ),
    [viewModel, exit],
  );
  useEffect(() => (scroller.current ? turnByWheel(scroller.current) : undefined), []);
  useLayoutEffect(() => {
    const { current } = scroller;
    // Where the page came by a finger, that finger may be on its way to the next one.
    if (current && Math.round(current.scrollTop / height) !== page) current.scrollTop = page * height;
  }, [page, height]);

  return (
    <div className={styles.grid} style={bars as CSSProperties}>
      <div
        ref={scroller}
        className={styles.scroller}
        onScroll={({ currentTarget }) => viewModel.scrolledTo(Math.round(currentTarget.scrollTop) / height)}
      >
        <div className={styles.pages} style={{ height: pages.length * height }}>
          {nearPages.map((page) => (
            <KVMediaWidget key={page} viewModel={viewModel} page={page} />
          ))}
          <OwnVideo {...viewModel.ownCell} />
        </div>
      </div>
      {pages.length > 1 && (
        <div className={styles.thumb} style={{ height: `${100 / pages.length}%`, translate: `0 ${page * 100}%` }} />
      )}
    </div>
  );
});
