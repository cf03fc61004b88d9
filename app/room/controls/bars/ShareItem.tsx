import { observer } from "mobx-react-lite";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { ReplayPickerView } from "../../../bridges/sonari/ReplayPickerView";
import { KVConfig } from "../../../core/KVConfig";
import { isIOSScreenShared } from "../../../core/phone/iOSVersion";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { onScreenModeTap } from "../../actions/shareCommands";
import { useRoomController } from "../../core/RoomProvider";
import { KVBottomBarItemWidget } from "./KVBottomBarItemWidget";
import styles from "./KVRoomBottomBarWidget.module.css";

/** Shares the own screen. On an iPhone the system's own button lies over this one, and asks what to show. */
export const ShareItem = observer(function ShareItem() {
  const room = useRoomController();
  const { share, self } = room.dataModel;
  const onTap = () => KVActionInvoker.invokeCmd(onScreenModeTap, room);
  const item = (
    <KVBottomBarItemWidget
      icon="livingRoom/actionButtons/bottom_share_icon"
      text={getLocale("Screen_share")}
      onSelect={onTap}
    />
  );
  if (!isIOSScreenShared() || share.isSharing || !self.hasAuthority(MemberStatusFlag.MFShareScreen)) return item;
  return (
    <div className={styles.picked}>
      <div inert aria-hidden>
        {item}
      </div>
      <ReplayPickerView
        className={styles.picker as string}
        bundleId={KVConfig.getiOSBroadcastBundleId()}
        label={getLocale("Screen_share")}
        onPressed={onTap}
      />
    </div>
  );
});
