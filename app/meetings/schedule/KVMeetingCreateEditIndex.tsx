import { observer } from "mobx-react-lite";
import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { MainButton } from "../../components/buttons/MainButton";
import { KVMeetingNameWidget } from "../../components/fields/KVMeetingNameWidget";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { MeetingPasswordRows } from "../../components/rows/MeetingPasswordRows";
import { RowGroup } from "../../components/rows/RowGroup";
import { SwitchRow } from "../../components/rows/SwitchRow";
import type { Doors } from "../../core/navigation/doors";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { KVPermissionModel } from "../../session/KVPermissionModel";
import { showMeetingDetail } from "../detail/KVMeetingDetailWidget";
import { KVMeetingUtil } from "../KVMeetingUtil";
import styles from "./KVMeetingCreateEditIndex.module.css";
import { KVMeetingCreateEditIndexState } from "./KVMeetingCreateEditIndexState";
import { TimeRows } from "./TimeRows";

export function openSchedule({ meetingInfo }: Doors["scheduleMeeting"]): Page {
  const showDetails = (meeting: MeetingSummaryInfo) => showMeetingDetail(meeting, { from: 1, source: "fromRecord" });
  const state = new KVMeetingCreateEditIndexState(meetingInfo, showDetails);
  return { isForm: true, draw: () => <KVMeetingCreateEditIndex state={state} />, dispose: () => state.dispose() };
}

interface Form {
  state: KVMeetingCreateEditIndexState;
}

const KVMeetingCreateEditIndex = observer(function KVMeetingCreateEditIndex({ state }: Form) {
  const page = usePushedPage();
  const { meetingInfo } = state;
  return (
    <KVPage
      title={getLocale(meetingInfo ? "Meeting_edit" : "Meeting_create")}
      leadingPress={() => page.stack.popToRoot()}
      isWaiting={state.sending.isBusy}
      actions={
        meetingInfo?.status === 0 && (
          <AppBarButton onTap={() => state.showCancelDialog(page)}>{getLocale("Meeting_delete")}</AppBarButton>
        )
      }
      foot={
        <div className={styles.foot}>
          <MainButton onTap={() => void state.actionCreateAndEdit(page)}>
            {getLocale(meetingInfo ? "User_save" : "Meeting_create")}
          </MainButton>
        </div>
      }
    >
      <RowGroup>
        <Topic state={state} />
      </RowGroup>
      <TimeRows state={state} />
      <InviteRow state={state} />
      <RoomRows state={state} />
      {KVPermissionModel.permissionStore.isOpenLive && <LiveRow state={state} />}
    </KVPage>
  );
});

/** Separate components, so that typing re-renders only the field. */
const Topic = observer(function Topic({ state: { room } }: Form) {
  return <KVMeetingNameWidget name={room.settings.roomname} onValueChanged={(roomname) => room.change({ roomname })} />;
});

const InviteRow = observer(function InviteRow({ state }: Form) {
  const page = usePushedPage();
  return (
    <RowGroup>
      <ItemDetail
        title={getLocale("Address_Book_Invite")}
        value={KVMeetingUtil.inviteMemberText(state.invited.length)}
        onTap={() => void state.toInviteWidget(page)}
      />
    </RowGroup>
  );
});

const RoomRows = observer(function RoomRows({ state: { room } }: Form) {
  const { isOpenPassword, joinpasswd, isMuteOnJoin, isCameraOffOnJoin } = room.settings;
  return (
    <>
      <RowGroup>
        <MeetingPasswordRows
          isOpen={isOpenPassword}
          onSwitched={(isOpen) => room.change({ isOpenPassword: isOpen, ...(!isOpen && { joinpasswd: "" }) })}
          password={joinpasswd}
          onTyped={(joinpasswd) => room.change({ joinpasswd })}
        />
      </RowGroup>
      <RowGroup>
        <SwitchRow
          title={getLocale("Meeting_enter_auto_mute")}
          value={isMuteOnJoin}
          onChanged={(isMuteOnJoin) => room.change({ isMuteOnJoin })}
        />
        <SwitchRow
          title={getLocale("Meeting_enter_auto_camera_off")}
          value={isCameraOffOnJoin}
          onChanged={(isCameraOffOnJoin) => room.change({ isCameraOffOnJoin })}
        />
      </RowGroup>
    </>
  );
});

const LiveRow = observer(function LiveRow({ state }: Form) {
  return (
    <RowGroup>
      <SwitchRow
        title={getLocale("Start live streaming")}
        value={state.isLiveOn}
        onChanged={(isLiveOn) => state.setLiveOn(isLiveOn)}
      />
    </RowGroup>
  );
});
