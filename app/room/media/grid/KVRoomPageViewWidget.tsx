import { observer } from "mobx-react-lite";
import { useState } from "react";
import { getLocale } from "../../../core/texts/KVLocale";
import { useRoomController } from "../../core/RoomProvider";
import { VideoPagesView } from "../VideoPagesView";
import styles from "./KVRoomPageViewWidget.module.css";
import { MediaViewModel } from "./MediaViewModel";

/** The grid of members, in pages that scroll vertically. */
export const KVRoomPageViewWidget = observer(function KVRoomPageViewWidget() {
  const { dataModel } = useRoomController();
  const [viewModel] = useState(() => new MediaViewModel(dataModel));
  return (
    <div className={styles.grid}>
      <VideoPagesView videoPages={viewModel} />
      {dataModel.members.isVideoMissing && (
        <p role="status" className={styles.tooSlow}>
          {getLocale("Room_too_slow_for_video")}
        </p>
      )}
    </div>
  );
});
