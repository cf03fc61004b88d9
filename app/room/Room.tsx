import { observer } from "mobx-react-lite";
import type { ComponentType } from "react";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { Cover } from "../components/motion/Cover";
import { FadingCircle } from "../components/motion/FadingCircle";
import { headingId, usePushedPage } from "../core/navigation/PageStackView";
import { getLocale } from "../core/texts/KVLocale";
import { KVMessageListWidget } from "./chat/KVMessageListWidget";
import type { ModeKind } from "./core/modes/LivingModeBase";
import { useRoomController } from "./core/RoomProvider";
import type { CommonDataModel } from "./core/state/CommonDataModel";
import { KVRoomHoverWidget } from "./KVRoomHoverWidget";
import { KVRoomPageViewWidget } from "./media/grid/KVRoomPageViewWidget";
import { LivingSSModeUI } from "./media/share/LivingSSModeUI";
import { LivingUIPresentation } from "./media/share/LivingUIPresentation";
import { LivingWBModeUI } from "./media/share/LivingWBModeUI";
import styles from "./Room.module.css";

/** The view of each mode. */
const views: Record<ModeKind, ComponentType> = {
  normal: KVRoomPageViewWidget,
  presentation: LivingUIPresentation,
  screenShare: LivingSSModeUI,
  whiteboard: LivingWBModeUI,
};

/** The room itself, below its sheets and dialogs. */
export const Room = observer(function Room() {
  const page = usePushedPage();
  const { livingMode, dataModel, sharing } = useRoomController();
  const isBoardComing = sharing.own?.kind === MemberStatusFlag.MFWhiteboard && livingMode.kind !== "whiteboard";
  const View = views[livingMode.kind];
  const missing = missingOf(dataModel);
  return (
    <div className={styles.room}>
      {/* For screen readers: the bar with the visible title can be hidden. */}
      <h1 id={headingId(page)} className={styles.spoken}>
        {dataModel.meetingTitle}
      </h1>
      <Cover isShown={isBoardComing}>
        <KVRoomHoverWidget>
          <View />
        </KVRoomHoverWidget>
      </Cover>
      {livingMode.needIMPopupWindow && <KVMessageListWidget />}
      {missing ? (
        <p role="status" className={styles.missing}>
          {missing}
        </p>
      ) : (
        dataModel.isJoining && (
          <div role="status" aria-label={getLocale("Loading")} className={styles.joining}>
            <FadingCircle size={36} color="var(--white_80)" />
          </div>
        )
      )}
    </div>
  );
});

/** Says why the user does not hear or see the others. */
function missingOf({ isLineDown, isSoundHeldBack, isCameraSeen, members }: CommonDataModel): string | undefined {
  if (isLineDown) return getLocale("Internet_is_not_work");
  if (isSoundHeldBack) return getLocale("Room_tap_to_hear");
  return members.isVideoMissing && isCameraSeen ? getLocale("Room_too_slow_for_video") : undefined;
}
