import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { MemberStatusFlag } from "../../../protocol/generated/global_pb";
import { ReplayPickerView } from "../../bridges/sonari/ReplayPickerView";
import { KVConfig } from "../../core/KVConfig";
import { isIOSScreenShared } from "../../core/phone/iOSVersion";
import { getLocale } from "../../core/texts/KVLocale";
import { useRoomController } from "../core/RoomProvider";
import styles from "./ScreenPicker.module.css";

/**
 * Wraps the button for sharing the screen. On an iPhone, the system's own button covers it and asks what to share. If
 * the user cannot share now, our button stays and says why.
 */
export const ScreenPicker = observer(function ScreenPicker({
  onPressed,
  children,
}: {
  onPressed: () => void;
  children: ReactNode;
}) {
  const { share, self } = useRoomController().dataModel;
  if (!isIOSScreenShared() || share.isSharing || !self.hasAuthority(MemberStatusFlag.MFShareScreen)) return children;
  return (
    <div className={styles.picked}>
      <div inert aria-hidden>
        {children}
      </div>
      <ReplayPickerView
        className={styles.picker as string}
        bundleId={KVConfig.getiOSBroadcastBundleId()}
        label={getLocale("Screen_share")}
        onPressed={onPressed}
      />
    </div>
  );
});
