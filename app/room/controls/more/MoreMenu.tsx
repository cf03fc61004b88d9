import { observer } from "mobx-react-lite";
import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { showMeetingDialogBottom } from "../../../components/dialogs/meetingDialogs";
import { hasBits } from "../../../core/bits";
import { KVToast } from "../../../core/KVToast";
import type { PageStack } from "../../../core/navigation/PageStack";
import { usePushedPage } from "../../../core/navigation/PageStackView";
import { KVMeetingRoomReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import type { CommonDataModel } from "../../core/state/CommonDataModel";
import { ActionItem, ActionItems } from "../ActionItem";
import { RedPoint } from "../RedPoint";
import { RoomBox } from "../RoomBox";
import { ScreenPicker } from "../ScreenPicker";
import { type MenuItem, menuItems } from "./menuItems";

/** Opens the menu "More" above the bottom bar. */
export function openMoreMenu(_: object, context: PageStack): undefined {
  showMeetingDialogBottom(() => <MoreMenu />, context, { label: getLocale("Meeting_more") });
}

const MoreMenu = observer(function MoreMenu() {
  const menu = usePushedPage();
  const room = useRoomController();
  const { dataModel } = room;
  const isVertical = KVMeetingRoomUtil.isVertical();
  const now = { isHost: dataModel.self.isHost, isVertical };
  const choose = ({ command, clickIndex }: MenuItem) => {
    menu.remove();
    KVActionInvoker.invokeCmd(async () => {
      await command(room);
      if (clickIndex !== undefined) reportMore(dataModel, clickIndex);
    }, room);
  };
  return (
    <RoomBox width={isVertical ? undefined : 318}>
      <ActionItems columns={3}>
        {menuItems
          .filter(({ isShown = () => true }) => isShown(now))
          .map((item) => {
            const { picture, text } = item.look(dataModel);
            const isDimmed = item.isDimmed?.(dataModel) ?? false;
            const cell = (
              <ActionItem
                key={item.id}
                isBare
                icon={picture}
                text={getLocale(text)}
                isDimmed={isDimmed}
                onSelect={() => (isDimmed ? KVToast.show(getLocale("Not_operation_under_speaker")) : choose(item))}
              >
                {item.id === "chat" && room.imMessageBaseModel.hasUnReadContent && <RedPoint />}
              </ActionItem>
            );
            if (item.id !== "screen") return cell;
            return (
              <ScreenPicker key={item.id} onPressed={() => choose(item)}>
                {cell}
              </ScreenPicker>
            );
          })}
      </ActionItems>
    </RoomBox>
  );
});

function reportMore({ rights, roomIsLock, share, userHardwareState }: CommonDataModel, clickIndex: number): void {
  KVMeetingRoomReport.reportMeetingRoomMoreActionClick({
    clickIndex,
    isAllBanCamera: !rights.allowVideo,
    isAllBanMic: !rights.allowAudio,
    isLocked: roomIsLock,
    isShareScreen: hasBits(share.shareStatus, MemberStatusFlag.MFShareScreen),
    isShareWhiteBoard: hasBits(share.shareStatus, MemberStatusFlag.MFWhiteboard),
    isBeautyOpen: !userHardwareState.isBeautyOff,
  });
}
