import { observer } from "mobx-react-lite";
import { type MouseEvent, type ReactNode, useRef } from "react";
import { KVFade } from "../components/motion/KVFade";
import { getLocale } from "../core/texts/KVLocale";
import { toFrame } from "../platform/frame/frame";
import { Screen } from "../platform/frame/Screen";
import { KVRoomBottomBarWidget } from "./controls/bars/KVRoomBottomBarWidget";
import { KVRoomTopBarWidget } from "./controls/bars/KVRoomTopBarWidget";
import { KVMeetingRoomUtil } from "./core/KVMeetingRoomUtil";
import { useRoomController } from "./core/RoomProvider";
import styles from "./KVRoomHoverWidget.module.css";

/** Shows the room's bars over the mode's view. A tap outside all controls shows or hides them. */
export const KVRoomHoverWidget = observer(function KVRoomHoverWidget({ children }: { children: ReactNode }) {
  const room = useRoomController();
  const ground = useRef<HTMLButtonElement>(null);
  const { isHoverShowing } = room.dataModel;
  const { kind } = room.livingMode;
  const isOverPage = kind === "presentation" || kind === "whiteboard";
  // While the bars are hidden, the whiteboard handles taps and has its own button for the bars.
  const hasOwnButton = kind === "whiteboard" && !isHoverShowing;

  const toggleBars = ({ target, clientX, clientY, detail }: MouseEvent) => {
    // Ignores taps that just missed a button of the bars. Clicks by keyboard have no position.
    const { y } = toFrame(clientX, clientY);
    const bottomBar = Screen.height - Screen.bottomMargin - KVMeetingRoomUtil.bottomBarHeight;
    const isBetweenBars = y > Screen.topMargin + KVMeetingRoomUtil.topBarHeight() && y < bottomBar;
    if (isHoverShowing && detail > 0 && !isBetweenBars) return;
    const control = (target as Element).closest("button, a, input");
    if (!control || control === ground.current) room.toggleHover();
  };
  return (
    <>
      {/* biome-ignore lint/a11y: keyboard users have the button */}
      <div className={styles.view} onClick={toggleBars}>
        {!hasOwnButton && (
          <button
            ref={ground}
            type="button"
            className={styles.ground}
            aria-label={getLocale("Control_bars")}
            aria-expanded={isHoverShowing}
          />
        )}
        {children}
      </div>
      <KVFade isShown={isHoverShowing} className={`${styles.bars} ${isOverPage ? styles.overPage : ""}`}>
        <KVRoomTopBarWidget />
        <KVRoomBottomBarWidget />
      </KVFade>
    </>
  );
});
