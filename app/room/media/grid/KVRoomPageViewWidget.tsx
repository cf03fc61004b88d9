import { useState } from "react";
import { useRoomController } from "../../core/RoomProvider";
import { VideoPagesView } from "../VideoPagesView";
import styles from "./KVRoomPageViewWidget.module.css";
import { MediaViewModel } from "./MediaViewModel";

/** The grid of members, in pages that scroll vertically. */
export function KVRoomPageViewWidget() {
  const { dataModel } = useRoomController();
  const [viewModel] = useState(() => new MediaViewModel(dataModel));
  return (
    <div className={styles.grid}>
      <VideoPagesView videoPages={viewModel} />
    </div>
  );
}
