import { observer } from "mobx-react-lite";
import { Avatar } from "../components/pictures/Avatar";
import { Picture } from "../components/pictures/Picture";
import { ItemDetail } from "../components/rows/ItemDetail";
import { RowGroup } from "../components/rows/RowGroup";
import { KVInviteWidget } from "../components/share/KVInviteWidget";
import { mayAct } from "../core/ClickUtil";
import { hasDoor, openDoor } from "../core/navigation/doors";
import { KVRouter } from "../core/navigation/KVRouter";
import { KVAppsFlyerReporter } from "../core/reports/KVAppsFlyerReporter";
import { KVMeetingReport } from "../core/reports/KVMeetingReport";
import { KVShareReport } from "../core/reports/KVShareReport";
import { getLocale } from "../core/texts/KVLocale";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";
import { openAccount } from "./account/KVAccountPage";
import styles from "./KVMeIndexWidget.module.css";
import { openMyMeetRoom } from "./room/KVMyMeetRoomPage";
import { openSystemSettings } from "./settings/KVSystemSettingPage";

/** How share reports name this page. */
const shareSource = 4;
const offline = "Internet_is_not_work";

function openProfile(): void {
  if (UserModel.userModelStore.isLogined) KVRouter.push(openAccount());
  else KVRouter.popToRoot();
  KVMeetingReport.reportNewMeetingMeClickAvatar();
}

function openOwnRoom(): void {
  if (!mayAct({ offline })) return;
  KVMeetingReport.reportNewMeetingMeClickMyRoom();
  KVRouter.push(openMyMeetRoom());
}

function openAiLab(): void {
  if (!mayAct({ offline })) return;
  KVMeetingReport.reportAILaboratory();
  void openDoor("aiLab", { inMeeting: false });
}

function inviteFriends(): void {
  KVAppsFlyerReporter.reportDownloadInvitationClick();
  KVShareReport.reportSharePageShow(shareSource);
  KVRouter.push({ draw: () => <KVInviteWidget shareSource={shareSource} /> });
  KVMeetingReport.reportNewMeetingMeClickInvite();
}

/** The last of the home tabs: who the user is, and all that he can set. */
export const KVMeIndexWidget = observer(function KVMeIndexWidget() {
  const { headUrl, nick } = UserInfo.userInfo;
  return (
    <main className={styles.tab}>
      <button type="button" className={styles.profile} onClick={openProfile}>
        <Avatar url={headUrl} size={80} />
        <bdi>{nick || "--"}</bdi>
        <Picture name="personal/me_right_arrow" size={12} />
      </button>
      <RowGroup>
        <ItemDetail
          picture="personal/me_my_meeting"
          title={getLocale("Sign_my_meetingroom")}
          height={60}
          onTap={openOwnRoom}
        />
        <ItemDetail
          picture="personal/me_ai_noise_setting"
          title={getLocale("Meeting_ai_laboratory")}
          height={60}
          onTap={openAiLab}
        />
      </RowGroup>
      <RowGroup>
        <ItemDetail
          picture="personal/me_system_setting"
          title={getLocale("Sign_my_system_setting")}
          height={60}
          onTap={() => {
            KVRouter.push(openSystemSettings());
            KVMeetingReport.reportNewMeetingMeClickSetting();
          }}
        />
      </RowGroup>
      <RowGroup>
        <ItemDetail
          picture="personal/me_invite"
          title={getLocale("Sign_my_invite")}
          height={60}
          onTap={inviteFriends}
        />
        <ItemDetail
          picture="personal/me_feedback"
          title={getLocale("Sign_my_feedback")}
          height={60}
          onTap={() => {
            void openDoor("feedback", {});
            KVMeetingReport.reportNewMeetingMeClickFeedback();
          }}
        />
        <ItemDetail
          picture="personal/me_contact_us"
          title={getLocale("Sign_my_contact_us")}
          height={60}
          onTap={() => {
            void openDoor("contactUs", {});
            KVMeetingReport.reportNewMeetingMeClickContact();
          }}
        />
        {hasDoor("developerLab") && (
          <ItemDetail
            picture="personal/me_system_setting"
            title={getLocale("Laboratory_lab")}
            height={60}
            onTap={() => openDoor("developerLab", {})}
          />
        )}
      </RowGroup>
    </main>
  );
});
