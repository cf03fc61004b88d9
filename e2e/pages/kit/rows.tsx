/*
 * Draws the kit's rows in groups on one page: details with values, a meeting name, password rows,
 * and three sets of people. The difficult names run through four of the groups, so that each
 * layout meets a long, an empty and a right-to-left text. Edited values live in the state of this
 * component and go back into the rows as props. Most taps only show a toast, while those in the
 * last group change the selection.
 */
import { useState } from "react";
import { KVImageButton } from "../../../app/components/buttons/KVImageButton";
import { KVMeetingNameWidget } from "../../../app/components/fields/KVMeetingNameWidget";
import { KVPage } from "../../../app/components/pages/KVPage";
import { Avatar } from "../../../app/components/pictures/Avatar";
import { Picture } from "../../../app/components/pictures/Picture";
import { ItemDetail } from "../../../app/components/rows/ItemDetail";
import { MeetingPasswordRows } from "../../../app/components/rows/MeetingPasswordRows";
import { PersonRow } from "../../../app/components/rows/PersonRow";
import { RowGroup } from "../../../app/components/rows/RowGroup";
import { KVToast } from "../../../app/core/KVToast";
import { getLocale } from "../../../app/core/texts/KVLocale";
import { names } from "./names";

export function Rows() {
  // Goes to the password rows together with `password`. The two are separate states, so switching
  // does not by itself erase what was typed.
  const [isOn, setOn] = useState(true);
  const [topic, setTopic] = useState("Ada's meeting room, which has a long name");
  const [password, setPassword] = useState("123");
  // Holds names, not positions, in the order in which they were chosen. A tap builds a new array
  // instead of changing this one, because React skips the update when it gets the same array: with
  // Ada chosen, tapping Ada gives an empty list, and tapping her again puts her back at the end.
  const [chosen, choose] = useState<readonly string[]>([]);
  // Shared by the rows that have nothing of their own to do. The rows with buttons use other
  // words, so that the toast tells whether the row, its camera button or its microphone button
  // received the tap.
  const tell = () => KVToast.show(getLocale("Meeting_copy_success"));
  // The index decides which extras a person gets, so that several combinations appear at once. In
  // the first set of people, the odd places 1, 3 and 5 carry the mark after the name, places 0 and
  // 3 carry the host label, and only place 1 has a picture over the portrait. In the last set,
  // place 2 has a mark and place 3 is disabled. Reordering the names therefore changes which text
  // meets which extra.
  return (
    <KVPage title={getLocale("Sign_my_system_setting")}>
      <RowGroup>
        <ItemDetail title={getLocale("Header_Icon")} height={90} onTap={tell}>
          <Avatar url="" size={64} />
        </ItemDetail>
        {names.map((name) => (
          <ItemDetail
            key={name}
            title={getLocale("Sign_login_nick")}
            value={name}
            valueColor="var(--maintButtonColor)"
            onTap={tell}
          />
        ))}
      </RowGroup>
      <RowGroup>
        <KVMeetingNameWidget name={topic} onValueChanged={setTopic} />
      </RowGroup>
      <RowGroup>
        <MeetingPasswordRows isOpen={isOn} onSwitched={setOn} password={password} onTyped={setPassword} />
        <ItemDetail title={getLocale("Meeting_input_right_meetingid")} value="2027-03-30 15:00" height={48} />
        <ItemDetail title={getLocale("Sign_my_meetingroom")} picture="personal/me_my_meeting" onTap={tell} />
      </RowGroup>
      <RowGroup>
        <ItemDetail title={getLocale("User_logout")} titleColor="var(--mainRedColor)" showArrow={false} onTap={tell} />
      </RowGroup>
      <RowGroup>
        {names.map((name, place) => (
          <PersonRow
            key={name}
            name={name}
            nameMark={place % 2 ? `(${getLocale("Meeting_Me")})` : undefined}
            label={place % 3 ? undefined : getLocale("Meeting_Host")}
            portrait=""
            overPortrait={place === 1 && <Picture name="livingRoom/ic_voice_close" size={36} />}
            signs={<Picture name="livingRoom/list_mic_close" size={30} />}
            onTap={tell}
          />
        ))}
      </RowGroup>
      <RowGroup>
        {names.map((name) => (
          <PersonRow
            key={name}
            name={name}
            portrait=""
            onTap={() => KVToast.show(name)}
            buttons={
              <>
                <KVImageButton
                  normalImage="livingRoom/agree_camera"
                  pressedImage="livingRoom/agree_camera_press"
                  width={30}
                  height={30}
                  label={`Camera ${name}`}
                  onTap={() => KVToast.show("Camera")}
                />
                <KVImageButton
                  normalImage="livingRoom/agree_mic"
                  pressedImage="livingRoom/agree_mic_press"
                  width={30}
                  height={30}
                  label={`Microphone ${name}`}
                  onTap={() => KVToast.show("Microphone")}
                />
              </>
            }
          />
        ))}
      </RowGroup>
      <RowGroup>
        {names.map((name, place) => (
          <PersonRow
            key={name}
            name={name}
            nameMark={place === 2 ? `(${getLocale("Address_Book_Need_Activate")})` : undefined}
            secondLine={`${name} - ${name}`}
            portrait=""
            portraitSize={42}
            mark={
              <Picture
                name={chosen.includes(name) ? "addressBook/icon_selected" : "addressBook/icon_unselected"}
                size={18}
              />
            }
            isChosen={chosen.includes(name)}
            disabled={place === 3}
            onTap={() => choose(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name])}
          />
        ))}
      </RowGroup>
    </KVPage>
  );
}
