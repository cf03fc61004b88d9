import { observer } from "mobx-react-lite";
import { longestNickname } from "../../../protocol/isNickname";
import { KVTextField, type KVTextFieldProps } from "../../components/fields/KVTextField";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";

type Look = Pick<
  KVTextFieldProps,
  "value" | "onChanged" | "hintText" | "textAlign" | "autofocus" | "needBottomLine" | "onFieldSubmitted" | "className"
>;

export const MeetingIdField = observer(function MeetingIdField(look: Look) {
  return (
    <KVTextField
      {...look}
      label={getLocale("Sign_login_meetingid")}
      hintText={getLocale("Meeting_Please_enter_this_ID")}
      keyboardType="numeric"
      inputAction="go"
      allow={/\d/}
      maxLength={18}
    />
  );
});

export const ScreenNameField = observer(function ScreenNameField(look: Look) {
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
