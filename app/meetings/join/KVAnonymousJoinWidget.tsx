import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { KVCheckBox } from "../../components/choices/KVCheckBox";
import { KVAppBar } from "../../components/pages/KVAppBar";
import { Picture } from "../../components/pictures/Picture";
import { headingId, usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { KVSettingIconWidget } from "../../login/KVLoginSettingWidget";
import { JoinButton } from "./JoinButton";
import styles from "./join.module.css";
import { MeetingIdField, ScreenNameField } from "./joinFields";
import type { KVAnonymousJoinWidgetState } from "./KVAnonymousJoinWidgetState";
import { useJoin } from "./useJoin";

/** The page on which people without an account join a meeting. */
export const KVAnonymousJoinWidget = observer(function KVAnonymousJoinWidget({
  state,
}: {
  state: KVAnonymousJoinWidgetState;
}) {
  const page = usePushedPage();
  const join = useJoin(state);
  const form = useRef<HTMLDivElement>(null);
  /** The keyboard's action key moves to the field that is still empty. If both are filled in, it joins. */
  const submit = () => {
    if (state.isFilledIn) join();
    else form.current?.querySelector<HTMLInputElement>("input:placeholder-shown")?.focus();
  };
  return (
    <div className={styles.guest}>
      <Picture name="login/login_right_top_bg" className={styles.corner} />
      <KVAppBar title="" needSepLine={false} actions={<KVSettingIconWidget />} />
      <div ref={form} className={styles.guestForm}>
        <h1 id={headingId(page)}>{getLocale("Sign_login_join")}</h1>
        <div>
          <span className={styles.label} aria-hidden>
            {getLocale("Sign_login_meetingid")}
          </span>
          <MeetingIdField
            className={styles.guestNumber}
            state={state}
            onFieldSubmitted={submit}
            textAlign="left"
            needBottomLine
            autofocus
          />
        </div>
        <div>
          <span className={styles.label} aria-hidden>
            {getLocale("Meeting_Screen_nick")}
          </span>
          <ScreenNameField
            className={styles.guestField}
            value={state.nick}
            onChanged={(nick) => state.setNick(nick)}
            onFieldSubmitted={submit}
            hintText={getLocale("Meeting_please_input_nick")}
            textAlign="left"
            needBottomLine
          />
        </div>
        <div className={styles.choices}>
          <KVCheckBox isCheck={state.cameraOn} onChanged={(on) => state.setCameraOn(on)}>
            {getLocale("Sign_login_open_camera")}
          </KVCheckBox>
          <KVCheckBox isCheck={state.mute} onChanged={(mute) => state.setMute(mute)}>
            {getLocale("Sign_login_mute")}
          </KVCheckBox>
        </div>
        <JoinButton state={state} text="Sign_login_join" disabled={!state.isFilledIn} onTap={join} />
      </div>
    </div>
  );
});
