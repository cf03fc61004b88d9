import { observer } from "mobx-react-lite";
import { leaveFocus } from "../../../components/buttons/leaveFocus";
import { Picture } from "../../../components/pictures/Picture";
import { KVMeetingRoomReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { frame } from "../../../platform/frame/frame";
import { Screen } from "../../../platform/frame/Screen";
import { type KVAbsActionCmd, KVActionInvoker } from "../../actions/KVActionInvoker";
import { showInviteMember } from "../../actions/showInviteMember";
import { KVActionCmdJumpIM, KVActionCmdJumpOnlineList, showMeetingMore } from "../../actions/viewCommands";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import { RedPoint } from "../RedPoint";
import { KVBottomBarItemWidget } from "./KVBottomBarItemWidget";
import styles from "./KVRoomBottomBarWidget.module.css";
import { OwnDeviceItem } from "./OwnDeviceItem";
import { ShareItem } from "./ShareItem";

/** The buttons that members need while they talk. In landscape there is room for more of them. */
export const KVRoomBottomBarWidget = observer(function KVRoomBottomBarWidget() {
  const room = useRoomController();
  const isVertical = KVMeetingRoomUtil.isVertical();
  const { hasUnReadContent } = room.imMessageBaseModel;
  const { isHostAsked } = room.dataModel.requests;
  const memberCount = room.dataModel.members.onlineList.length;
  const run = (cmd: KVAbsActionCmd) => () => KVActionInvoker.invokeCmd(cmd, room);
  /** On a phone, hides the bars, so that the user sees only the meeting when he comes back. */
  const leaveFor = (cmd: KVAbsActionCmd) => () => {
    if (!frame.isLarge) room.toggleHover();
    KVActionInvoker.invokeCmd(cmd, room);
  };
  const form = isVertical ? styles.vertical : frame.isLarge ? styles.large : "";
  return (
    <footer
      className={`${styles.bar} ${form}`}
      style={{ height: KVMeetingRoomUtil.bottomBarHeight + Screen.bottomMargin }}
      // A user who mutes himself while he writes in the chat beside the meeting goes on writing. If the button had the
      // focus, the next space would press it again, and he would be heard.
      {...leaveFocus}
    >
      <OwnDeviceItem device="microphone" />
      <OwnDeviceItem device="camera" />
      {!isVertical && <ShareItem />}
      {!isVertical && (
        <KVBottomBarItemWidget
          icon="livingRoom/icon_meeting_invite"
          text={getLocale("Sign_action_invite")}
          onSelect={() => {
            KVMeetingRoomReport.reportMeetingRoomInviteClick();
            KVActionInvoker.invokeCmd(showInviteMember, room);
          }}
        />
      )}
      <KVBottomBarItemWidget
        icon="livingRoom/icon_livingroom_more"
        text={getLocale("Meeting_more")}
        news={isVertical && hasUnReadContent ? "Control_unread" : undefined}
        onSelect={run(showMeetingMore)}
      />
      {isVertical && (
        <KVBottomBarItemWidget
          icon="livingRoom/bottomBarButtons/bottombar_member"
          text={getLocale("Meeting_member")}
          subText={memberCount}
          news={isHostAsked ? "Meeting_applying" : undefined}
          onSelect={leaveFor(KVActionCmdJumpOnlineList)}
        />
      )}
      {!isVertical && (
        <div className={styles.entries}>
          <button type="button" title={getLocale("Meeting_chat")} onClick={leaveFor(KVActionCmdJumpIM)}>
            <span className={styles.picture}>
              <Picture name="livingRoom/icon_livingroom_chat" size={24} alt={getLocale("Meeting_chat")} />
              {hasUnReadContent && <RedPoint />}
            </span>
          </button>
          <button type="button" title={getLocale("Meeting_member")} onClick={leaveFor(KVActionCmdJumpOnlineList)}>
            <span className={styles.picture}>
              <Picture name="livingRoom/member" size={24} alt={getLocale("Meeting_member")} />
              {isHostAsked && <RedPoint news="Meeting_applying" />}
            </span>
            {memberCount}
          </button>
        </div>
      )}
    </footer>
  );
});
