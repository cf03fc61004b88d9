import { observer } from "mobx-react-lite";
import { KVPage } from "../../components/pages/KVPage";
import { SwitchRow } from "../../components/rows/SwitchRow";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { getLocale } from "../../core/texts/KVLocale";
import { useRoomController } from "../core/RoomProvider";

/** The setting for showing new lines over the video. */
export const KVIMChatSettingWidget = observer(function KVIMChatSettingWidget() {
  const chat = useRoomController().imMessageBaseModel;
  const change = (isOpen: boolean) => {
    KVMeetingReport.reportChatSettingSwitch({ isOpen });
    chat.setPopupViewVisible(isOpen);
  };
  return (
    <KVPage title={getLocale("Meeting_about_chat_settings")}>
      <SwitchRow
        title={getLocale("Meeting_show_popup_view_tips")}
        value={chat.switchPopupView}
        onChanged={change}
        explanation={getLocale("Meeting_close_popup_view_tips")}
      />
    </KVPage>
  );
});
