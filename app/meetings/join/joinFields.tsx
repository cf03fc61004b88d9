import { observer } from "mobx-react-lite";
import { longestNickname } from "../../../protocol/isNickname";
import { KVTextField, type KVTextFieldProps } from "../../components/fields/KVTextField";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import type { JoinPageState } from "./JoinPageState";
import { readCopied } from "./readInvitation";

type Look = Pick<
  KVTextFieldProps,
  "hintText" | "textAlign" | "autofocus" | "needBottomLine" | "onFieldSubmitted" | "className"
>;

export const MeetingIdField = observer(function MeetingIdField({ state, ...look }: Look & { state: JoinPageState }) {
  return (
    <KVTextField
      {...look}
      value={state.meetingId}
      onChanged={(meetingId) => state.setMeetingId(meetingId)}
      onAdded={(text) => takeInvitation(state, text)}
      label={getLocale("Sign_login_meetingid")}
      hintText={getLocale("Meeting_Please_enter_this_ID")}
      keyboardType="numeric"
      inputAction="go"
      allow={/\d/}
      maxLength={18}
    />
  );
});

/** A pasted invitation or complete number replaces the number in the field. */
function takeInvitation(state: JoinPageState, text: string): boolean {
  const copied = /^\d*$/.test(text) && text.length !== 9 ? undefined : readCopied(text);
  if (copied) state.setMeetingId(copied.meetingId, copied.password);
  return copied !== undefined;
}

export const ScreenNameField = observer(function ScreenNameField(
  look: Look & Pick<KVTextFieldProps, "value" | "onChanged">,
) {
  return (
    <KVTextField
      {...look}
      label={getLocale("Meeting_Screen_nick")}
      inputAction="go"
      maxLength={longestNickname}
      onOverflow={() => KVToast.show(getLocale("User_nick_name_maximal_message"))}
    />
  );
});
