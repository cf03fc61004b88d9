import { observer } from "mobx-react-lite";
import { CustomSwitch } from "../../components/choices/CustomSwitch";
import { KVPage } from "../../components/pages/KVPage";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { getLocale } from "../../core/texts/KVLocale";
import { useRoomController } from "../core/RoomProvider";
import styles from "./KVIMChatSettingWidget.module.css";

/** Whether new lines come up over the picture. */
export const KVIMChatSettingWidget = observer(function KVIMChatSettingWidget() {
  const chat = useRoomController().imMessageBaseModel;
  const change = (isOpen: boolean) => {
    KVMeetingReport.reportChatSettingSwitch({ isOpen });
    chat.setPopupViewVisible(isOpen);
  };
  const title = getLocale("Meeting_show_popup_view_tips");
  return (
    <KVPage title={getLocale("Meeting_about_chat_settings")}>
      <div className={styles.band}>
        <div>
          <h2>{title}</h2>
          <p>{getLocale("Meeting_close_popup_view_tips")}</p>
        </div>
        <CustomSwitch value={chat.switchPopupView} onChanged={change} label={title} />
      </div>
    </KVPage>
  );
});
