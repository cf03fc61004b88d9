import { observer } from "mobx-react-lite";
import { CustomSwitch } from "../../components/choices/CustomSwitch";
import { KVPage } from "../../components/pages/KVPage";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { KVRouter } from "../../core/navigation/KVRouter";
import { getLocale } from "../../core/texts/KVLocale";
import { JoinButton } from "./JoinButton";
import styles from "./join.module.css";
import { MeetingIdField, ScreenNameField } from "./joinFields";
import type { KVMeetingJoinWidgetState } from "./KVMeetingJoinWidgetState";
import { useJoin } from "./useJoin";

/** The page on which a signed-in user joins a meeting. */
export const KVMeetingJoinWidget = observer(function KVMeetingJoinWidget({
  state,
}: {
  state: KVMeetingJoinWidgetState;
}) {
  const join = useJoin(state);
  const microphone = getLocale("Sign_login_mute");
  const camera = getLocale("Meeting_join_close_camera");
  return (
    <KVPage title={getLocale("Sign_login_join")} leadingPress={KVRouter.popToRoot} className={styles.page}>
      <div className={styles.form}>
        {state.showMeetingIdInput && (
          <MeetingIdField
            className={styles.bigNumber}
            state={state}
            onFieldSubmitted={join}
            textAlign="center"
            autofocus
          />
        )}
        <div className={styles.rows}>
          <ItemDetail title={getLocale("Meeting_Screen_nick")}>
            <ScreenNameField
              value={state.nick}
              onChanged={(nick) => state.setNick(nick)}
              onFieldSubmitted={join}
              hintText={getLocale("Meeting_please_input_screen_name")}
            />
          </ItemDetail>
          <ItemDetail title={microphone}>
            <CustomSwitch value={state.closeMic} onChanged={(off) => state.setCloseMic(off)} label={microphone} />
          </ItemDetail>
          <ItemDetail title={camera}>
            <CustomSwitch value={state.closeCamera} onChanged={(off) => state.setCloseCamera(off)} label={camera} />
          </ItemDetail>
        </div>
        <JoinButton state={state} text="Sign_action_join" onTap={join} />
      </div>
    </KVPage>
  );
});
