import { loadPicture } from "../components/pictures/Picture";
import { KVDialogUtils } from "../components/readyDialogs/KVDialogUtils";
import { KVRoleChangeDialog } from "../components/readyDialogs/KVRoleChangeDialog";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import type { RoomFacts } from "../core/navigation/doors";
import { type Page, PageStack } from "../core/navigation/PageStack";
import { PageStackView } from "../core/navigation/PageStackView";
import { frame } from "../platform/frame/frame";
import { followInvitations } from "./controls/alerts/followInvitations";
import { showCameraAlert } from "./controls/alerts/KVCameraAuthAlertWidget";
import { RoomController } from "./core/RoomController";
import type { RoomDialogs } from "./core/RoomDialogs";
import { RoomProvider } from "./core/RoomProvider";
import { prepareDevice } from "./prepareDevice";
import { Room } from "./Room";
import { SpokenNews } from "./SpokenNews";
import { SpokenNewsView } from "./SpokenNewsView";

/**
 * Loaded with the room's code, while the user is still on the page before. To prepare them together with the room would
 * hold it up by 3 ms each, and the last one may be needed without a network.
 */
const firstPictures = [
  "livingRoom/close",
  "livingRoom/topBarButtons/meeting_topbar_vertical",
  "livingRoom/actionButtons/meeting_room_switch_camera_disable",
  "livingRoom/tabbar_item_microphone_off",
  "livingRoom/tabbar_item_camera_close",
  "livingRoom/bottomBarButtons/bottombar_member",
  "livingRoom/icon_livingroom_more",
  "livingRoom/ic_more",
  "livingRoom/ic_audio_off",
  "livingRoom/ic_network_no",
] as const;
for (const picture of firstPictures) loadPicture(picture);

/** A meeting's room as a page of the app. Its sheets and lists open on a stack of their own. */
export function openRoom(facts: RoomFacts): Page {
  const stack = new PageStack(() => frame.side > 0);
  const controller = new RoomController(facts, stack, dialogsOn(stack));
  const giveBackDevice = prepareDevice(controller);
  stack.push({ draw: () => <Room /> });
  const stopInvitations = followInvitations(controller);
  const news = new SpokenNews(controller.dataModel);
  return {
    name: "room",
    holdsPages: true,
    // On a large screen the room fills the whole window, unlike the page below, so it closes without an animation.
    ...(frame.isLarge && { exitTime: 0 }),
    draw: () => (
      <RoomProvider value={controller}>
        <PageStackView stack={stack} />
        <SpokenNewsView news={news} />
      </RoomProvider>
    ),
    /** Going back closes the room's sheets and lists, but never the room itself. */
    async mayPop() {
      await stack.back();
      return false;
    },
    dispose() {
      stopInvitations();
      news.stop();
      controller.dispose();
      stack.close();
      meetingRoomManager.leave();
      giveBackDevice();
    },
  };
}

function dialogsOn(stack: PageStack): RoomDialogs {
  return {
    askForCamera: (answers) => showCameraAlert(answers, stack),
    askForName: (question) => KVDialogUtils.showModifyNick({ toastGravity: 2, ...question }, stack),
    tellRoleChange: (message) => KVRoleChangeDialog.show(message),
  };
}
