import { observer } from "mobx-react-lite";
import type { ComponentType } from "react";
import { KVLoadingState } from "../components/dialogs/KVLoadingState";
import { Cover } from "../components/motion/Cover";
import { FadingCircle } from "../components/motion/FadingCircle";
import { getLocale } from "../core/texts/KVLocale";
import type { ModeKind } from "./core/modes/LivingModeBase";
import { useRoomController } from "./core/RoomProvider";
import { KVRoomHoverWidget } from "./KVRoomHoverWidget";
import { KVRoomPageViewWidget } from "./media/grid/KVRoomPageViewWidget";
import styles from "./Room.module.css";

/** What each mode of the room looks like. */
const views: { [Kind in ModeKind]?: ComponentType } = { normal: KVRoomPageViewWidget };

/** The room itself, below everything that opens on it. */
export const Room = observer(function Room() {
  const { livingMode, dataModel } = useRoomController();
  const View = views[livingMode.kind];
  return (
    <main className={styles.room}>
      <Cover isShown={KVLoadingState.loadingState.loading}>
        <KVRoomHoverWidget>{View && <View />}</KVRoomHoverWidget>
      </Cover>
      {dataModel.isJoining && (
        <div role="status" aria-label={getLocale("Loading")} className={styles.joining}>
          <FadingCircle size={36} color="var(--white_80)" />
        </div>
      )}
    </main>
  );
});
