import { observer } from "mobx-react-lite";
import type { CSSProperties } from "react";
import { VideoRenderMode } from "../../bridges/sonari/choices";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import { SonariRenderView } from "../../bridges/sonari/SonariRenderView";
import { unawaited } from "../../core/log/KVLogger";
import { useRoomController } from "../core/RoomProvider";
import styles from "./grid/KVRoomPageViewWidget.module.css";
import { LivingModeUtil } from "./grid/LivingModeUtil";
import type { MediaViewModel } from "./grid/MediaViewModel";

const tag = "KVSonariUtils";

/** The own camera's picture. There is one for all pages, which follows the own cell. */
export const OwnVideo = observer(function OwnVideo({ viewModel }: { viewModel: MediaViewModel }) {
  const { exit } = useRoomController();
  const uid = viewModel.dataModel.self.userId;
  const page = viewModel.pages.findIndex((uids) => uids.includes(uid));
  const { place, kind } = viewModel.cellsOf(page).find((cell) => cell.uid === uid) ?? {};
  const style: CSSProperties = { visibility: "hidden" };
  if (place) {
    const { x, y, width, height } = place;
    Object.assign(style, {
      visibility: "inherit",
      left: x,
      top: page * LivingModeUtil.wholePage().height + y,
      width,
      height,
    });
  }

  const show = (viewId: number) => {
    const renderMode = VideoRenderMode.CLIP_TO_BOUNDS;
    unawaited(PortixSonari.setLocalVideoCanvas({ uid, viewId, renderMode }), tag);
  };
  const hide = () => {
    // A room that was left slides away, while the next one may show the picture already.
    if (!exit.isLeavingRoom) unawaited(PortixSonari.unbindLocalVideoCanvas({ uid }), tag);
  };
  return (
    <div className={`${styles.own} ${kind === "corner" ? styles.corner : ""}`} style={style}>
      <SonariRenderView onCreated={show} onDisposed={hide} />
    </div>
  );
});
