import { observer } from "mobx-react-lite";
import { VideoRenderMode } from "../../bridges/sonari/choices";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import { SonariRenderView } from "../../bridges/sonari/SonariRenderView";
import { unawaited } from "../../core/log/KVLogger";
import { useRoomController } from "../core/RoomProvider";
import styles from "./MediaCell.module.css";
import type { Place, PlaceKind } from "./Place";

const tag = "KVSonariUtils";

/** The user's own video. There is one for all pages, and it moves with his cell. Without a place it is hidden. */
export const OwnVideo = observer(function OwnVideo({ place, kind }: { place?: Place; kind?: PlaceKind }) {
  const { exit, dataModel } = useRoomController();
  const uid = dataModel.self.userId;
  const show = (viewId: number) => {
    const renderMode = VideoRenderMode.CLIP_TO_BOUNDS;
    unawaited(PortixSonari.setLocalVideoCanvas({ uid, viewId, renderMode }), tag);
  };
  const hide = () => {
    // After leaving, this room is still sliding out while the next one may already show the video.
    if (!exit.isLeavingRoom) unawaited(PortixSonari.unbindLocalVideoCanvas({ uid }), tag);
  };
  return (
    <div
      className={styles.own}
      data-kind={kind}
      style={
        place
          ? { visibility: "inherit", left: place.x, top: place.y, width: place.width, height: place.height }
          : { visibility: "hidden" }
      }
    >
      <SonariRenderView onCreated={show} onDisposed={hide} />
    </div>
  );
});
