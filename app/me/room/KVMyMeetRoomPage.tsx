/*
 * Edits the name, password and switches that the user's own meetings start with. Each edit goes
 * straight into the room template held by the page's state, and the fields show what the template
 * then says. Nothing is sent until the save button is tapped, which hands over the page so that a
 * successful save can close it.
 */
import { observer } from "mobx-react-lite";
import { KVMeetingNameWidget } from "../../components/fields/KVMeetingNameWidget";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import { MeetingPasswordRows } from "../../components/rows/MeetingPasswordRows";
import { RowGroup } from "../../components/rows/RowGroup";
import { SwitchRow } from "../../components/rows/SwitchRow";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { KVMyMeetRoomPageState } from "./KVMyMeetRoomPageState";

/**
 * The state is made once for each opening, outside draw, as it holds the unsaved edits and starts
 * loading at once.
 */
export function openMyMeetRoom(): Page {
  const state = new KVMyMeetRoomPageState();
  return { isForm: true, draw: () => <KVMyMeetRoomPage state={state} /> };
}

/**
 * Pairs of a text key and the setting it switches. In all four, true means off, so the switch
 * shows the value as it is. Switching the second row on calls room.change with isCameraOffOnJoin:
 * true.
 */
const switches = [
  ["Meeting_default_micro_off", "isMuteOnJoin"],
  ["Meeting_default_camera_off", "isCameraOffOnJoin"],
  ["Meeting_host_micro_off", "isHostAudioOff"],
  ["Meeting_host_camera_off", "isHostVideoOff"],
] as const;

const KVMyMeetRoomPage = observer(function KVMyMeetRoomPage({ state }: { state: KVMyMeetRoomPageState }) {
  const page = usePushedPage();
  const { room, saving } = state;
  const { settings } = room;
  return (
    <KVPage
      title={getLocale("Sign_my_meetingroom")}
      isWaiting={saving.isBusy}
      actions={<AppBarButton onTap={() => void state.save(page)}>{getLocale("User_save")}</AppBarButton>}
    >
      <RowGroup>
        <KVMeetingNameWidget name={settings.roomname} onValueChanged={(roomname) => room.change({ roomname })} />
      </RowGroup>
      <RowGroup>
        <MeetingPasswordRows
          isOpen={settings.isOpenPassword}
          onSwitched={(isOpenPassword) => room.change({ isOpenPassword })}
          password={settings.joinpasswd}
          onTyped={(joinpasswd) => room.change({ joinpasswd })}
        />
      </RowGroup>
      <RowGroup>
        {switches.map(([title, name]) => (
          <SwitchRow
            key={name}
            title={getLocale(title)}
            value={settings[name]}
            onChanged={(isOff) => room.change({ [name]: isOff })}
          />
        ))}
      </RowGroup>
    </KVPage>
  );
});
