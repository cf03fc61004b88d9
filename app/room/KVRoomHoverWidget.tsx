import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { KVFade } from "../components/motion/KVFade";
import { useRoomController } from "./core/RoomProvider";
import styles from "./KVRoomHoverWidget.module.css";

/** Lays the room's bars over what the mode shows. A tap that meets no control shows or hides them. */
export const KVRoomHoverWidget = observer(function KVRoomHoverWidget({ children }: { children: ReactNode }) {
  const { dataModel, livingMode } = useRoomController();
  return (
    <>
      {children}
      {livingMode.needHover && (
        <KVFade isShown={dataModel.isHoverShowing} className={styles.bars ?? ""}>
          <div />
        </KVFade>
      )}
    </>
  );
});
