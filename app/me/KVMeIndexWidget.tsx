import { observer } from "mobx-react-lite";
import { Avatar } from "../components/pictures/Avatar";
import { Picture } from "../components/pictures/Picture";
import { ItemDetail } from "../components/rows/ItemDetail";
import { RowGroup } from "../components/rows/RowGroup";
import { KVInviteWidget } from "../components/share/KVInviteWidget";
import { mayAct } from "../core/ClickUtil";
import { KVConfig } from "../core/KVConfig";
import { KVToast } from "../core/KVToast";
import { openDoor } from "../core/navigation/doors";
import { KVRouter } from "../core/navigation/KVRouter";
import { KVAppsFlyerReporter } from "../core/reports/KVAppsFlyerReporter";
import { KVMeetingReport } from "../core/reports/KVMeetingReport";
import { KVShareReport } from "../core/reports/KVShareReport";
import { getLocale } from "../core/texts/KVLocale";
import type { TextKey } from "../core/texts/KVLocaleEn";
import { SDKInitialize } from "../session/SDKInitialize";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";
import { openAccount } from "./account/KVAccountPage";
import styles from "./KVMeIndexWidget.module.css";
import { openMyMeetRoom } from "./room/KVMyMeetRoomPage";
import { openSystemSettings } from "./settings/KVSystemSettingPage";

/** This page's number in share reports. */
const shareSource = 4;
const offline = "Internet_is_not_work";

async function openProfile(): Promise<void> {
  // Right after the start, the page is visible before the user is signed in.
  if (!UserModel.userModelStore.isLogined) await KVToast.whileWaiting(SDKInitialize.settled());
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

function openSettings(): void {
  KVRouter.push(openSystemSettings());
  KVMeetingReport.reportNewMeetingMeClickSetting();
}

function openFeedback(): void {
  void openDoor("feedback", {});
  KVMeetingReport.reportNewMeetingMeClickFeedback();
}

function openContact(): void {
  void openDoor("contactUs", {});
  KVMeetingReport.reportNewMeetingMeClickContact();
}

function inviteFriends(): void {
  KVAppsFlyerReporter.reportDownloadInvitationClick();
  KVShareReport.reportSharePageShow(shareSource);
  KVRouter.push({ draw: () => <KVInviteWidget shareSource={shareSource} /> });
  KVMeetingReport.reportNewMeetingMeClickInvite();
}

interface Row {
  title: TextKey;
  picture:
    | "me_my_meeting"
    | "me_ai_noise_setting"
    | "me_system_setting"
    | "me_invite"
    | "me_feedback"
    | "me_contact_us";
  onTap: () => void;
}

const groups: readonly (readonly Row[])[] = [
  [
    { title: "Sign_my_meetingroom", picture: "me_my_meeting", onTap: openOwnRoom },
    { title: "Meeting_ai_laboratory", picture: "me_ai_noise_setting", onTap: openAiLab },
  ],
  [{ title: "Sign_my_system_setting", picture: "me_system_setting", onTap: openSettings }],
  [
    { title: "Sign_my_invite", picture: "me_invite", onTap: inviteFriends },
    { title: "Sign_my_feedback", picture: "me_feedback", onTap: openFeedback },
    { title: "Sign_my_contact_us", picture: "me_contact_us", onTap: openContact },
    { title: "Laboratory_lab", picture: "me_system_setting", onTap: () => void openDoor("developerLab", {}) },
  ],
];

/** The last home tab: the user's profile and settings. */
export const KVMeIndexWidget = observer(function KVMeIndexWidget() {
  const { headUrl, nick } = UserInfo.userInfo;
  return (
    <div className={styles.tab}>
      <button type="button" className={styles.profile} onClick={openProfile}>
        <Avatar url={headUrl} size={80} />
        <bdi>{nick || "--"}</bdi>
        <Picture name="personal/me_right_arrow" size={12} />
      </button>
      {groups.map((rows) => (
        <RowGroup key={rows[0]?.title}>
          {rows
            .filter(({ title }) => title !== "Laboratory_lab" || KVConfig.isLabOpen)
            .map(({ title, picture, onTap }) => (
              <ItemDetail
                key={title}
                picture={`personal/${picture}`}
                title={getLocale(title)}
                height={60}
                onTap={onTap}
              />
            ))}
        </RowGroup>
      ))}
    </div>
  );
});
