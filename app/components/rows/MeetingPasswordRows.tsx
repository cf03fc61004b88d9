import { textLimits } from "../../../protocol/textLimits";
import { getLocale } from "../../core/texts/KVLocale";
import { KVTextField } from "../fields/KVTextField";
import { ItemDetail } from "./ItemDetail";
import { SwitchRow } from "./SwitchRow";

interface MeetingPasswordRowsProps {
  isOpen: boolean;
  onSwitched: (isOpen: boolean) => void;
  password: string;
  onTyped: (password: string) => void;
}

/** Whether people need a password to join, and which. */
export function MeetingPasswordRows({ isOpen, onSwitched, password, onTyped }: MeetingPasswordRowsProps) {
  return (
    <>
      <SwitchRow title={getLocale("Meeting_pwd_second")} value={isOpen} onChanged={onSwitched} />
      {isOpen && (
        <ItemDetail title={getLocale("User_psd")}>
          <KVTextField
            label={getLocale("User_psd")}
            hintText={getLocale("Meeting_input_pwd")}
            value={password}
            onChanged={onTyped}
            allow={/\d/}
            maxLength={textLimits.meetingPassword}
            keyboardType="numeric"
            inputAction="done"
          />
        </ItemDetail>
      )}
    </>
  );
}
