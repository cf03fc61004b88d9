import { observer } from "mobx-react-lite";
import { Avatar } from "../../components/pictures/Avatar";
import { KVChangeLanguageDialog } from "../../components/readyDialogs/KVChangeLanguageDialog";
import { mayAct } from "../../core/ClickUtil";
import { CommonAlert } from "../../core/CommonAlert";
import { KVRouter } from "../../core/navigation/KVRouter";
import { loadLate } from "../../core/navigation/loadLate";
import { getLocale } from "../../core/texts/KVLocale";
import { SupportedLanguage } from "../../core/texts/SupportedLanguage";
import { UserModel } from "../../session/UserModel";
import styles from "./placeholders.module.css";

export const MeTab = observer(function MeTab() {
  const { headUrl, nick } = UserModel.userModelStore.userInfo;
  return (
    <main className={styles.tab}>
      <h1>{getLocale("Sign_tab_me")}</h1>
      <div className={styles.person}>
        <Avatar url={headUrl} size={64} />
        <h2>{nick || "--"}</h2>
      </div>
      <button type="button" className={styles.row} onClick={() => void toMyRoom()}>
        {getLocale("Sign_my_meetingroom")}
      </button>
      <button type="button" className={styles.row} onClick={() => KVChangeLanguageDialog.showChangeLanguageDialog()}>
        {getLocale("System_change_language")}
        <span>{SupportedLanguage.getLanguageName()}</span>
      </button>
      <button type="button" className={`${styles.row} ${styles.logout}`} onClick={askToLogOut}>
        {getLocale("User_logout")}
      </button>
    </main>
  );
});

async function toMyRoom(): Promise<void> {
  if (!mayAct({ offline: "Internet_is_not_work" })) return;
  const open = await loadLate(loadMyRoom);
  if (open) KVRouter.push(open());
}

const loadMyRoom = async () => (await import("../../me/room/KVMyMeetRoomPage")).openMyMeetRoom;

function askToLogOut(): void {
  CommonAlert.showAlert({
    title: getLocale("User_logout_confirm"),
    leftButtonTitle: getLocale("Cancel"),
    rightButtonTitle: getLocale("Meeting_only_exit"),
    confirm() {
      UserModel.userModelStore.logout();
      KVRouter.popToRoot();
    },
  });
}
