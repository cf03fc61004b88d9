import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { screenUid } from "../../../../protocol/uids";
import { VideoRenderMode } from "../../../bridges/sonari/choices";
import { SonariRenderView } from "../../../bridges/sonari/SonariRenderView";
import { FadingCircle } from "../../../components/motion/FadingCircle";
import { getLocale } from "../../../core/texts/KVLocale";
import { Screen } from "../../../platform/frame/Screen";
import { useRoomController } from "../../core/RoomProvider";
import { receiveVideos } from "../receiveVideos";
import { seatVideos } from "../seatVideos";
import styles from "./LivingUIPresentation.module.css";

const viewIndex = 6;

/** Another member's shared screen, as large as possible. If the next member shares, the same view shows his screen. */
export const KVSingleMediaWidget = observer(function KVSingleMediaWidget() {
  const { dataModel, exit } = useRoomController();
  const { share, members } = dataModel;
  const stop = useRef(() => {});
  const isDrawn = members.heardOf(screenUid(share.shareUid)).videoPlay;

  useEffect(
    () =>
      receiveVideos(
        () => new Map([[screenUid(share.shareUid), true]]),
        () => exit.isLeavingRoom,
      ),
    [share, exit],
  );

  const seats = () => {
    const place = { x: 0, y: 0, width: Screen.meetingWidth, height: Screen.height };
    return [{ uid: screenUid(share.shareUid), index: 0, place, renderMode: VideoRenderMode.ASPECT_FIT }];
  };
  return (
    <figure aria-label={getLocale("Meeting_is_sharing")} className={styles.shared}>
      <SonariRenderView
        className={styles.shared}
        onCreated={(viewId) => {
          stop.current = seatVideos({ viewId, viewIndex }, seats);
        }}
        onDisposed={() => stop.current()}
      />
      {!isDrawn && !members.isVideoMissing && (
        <div role="status" aria-label={getLocale("Loading")} className={styles.waiting}>
          <FadingCircle size={36} color="var(--white_80)" />
        </div>
      )}
    </figure>
  );
});
