import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { PortixChatto } from "../../app/bridges/chatto/PortixChatto";
import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import { AppLook } from "../../app/components/look/AppLook";
import { KVConfig } from "../../app/core/KVConfig";
import { meetingRoomManager } from "../../app/core/KVMeetingRoomManager";
import { setDoors } from "../../app/core/navigation/doors";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { KVRouter } from "../../app/core/navigation/KVRouter";
import { PageStackView } from "../../app/core/navigation/PageStackView";
import { SupportedLanguage } from "../../app/core/texts/SupportedLanguage";
import { onBackKey } from "../../app/platform/backKey";
import { connectHost } from "../../app/platform/channels/channels";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { RoomRequestModel } from "../../app/requests/RoomRequestModel";
import { openRoom } from "../../app/room/openRoom";
import { UserModel } from "../../app/session/UserModel";
import { createHost } from "../../host/createHost";

/** The open room alone, without the pages that lead there. */
const room = {
  /** Takes a guest's seat in a meeting and opens its room. */
  async enter(uid: string, token: string, meetingId: string, more: object = {}): Promise<void> {
    await UserModel.userModelStore.anonymousLogin(uid, token);
    meetingRoomManager.setMeetingId(meetingId);
    const info = await RoomRequestModel.reqMeetingMemberInfo({ meetingId });
    if (info?.rescode !== 0) throw new Error(`No way into the meeting: ${info?.description}`);
    const { roomid: roomId, channelid: channelId, memberStatus: selfStatus } = info;
    const { success, message } = await PortixChatto.joinChatRoom({ chatRoomId: roomId, extra: {} });
    if (!success) throw new Error(`No seat in the meeting: ${message}`);
    await KVRouter.pushMeetingRoom({ meetingId, roomId, channelId, selfStatus, ...more });
  },
};

declare global {
  interface Window {
    room: typeof room;
  }
}

const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
connectHost(createHost());
await SupportedLanguage.load();
await PortixSonari.createEngine({ appId: KVConfig.getAppID(), area: KVConfig.getSonariSceneId() });
setDoors({ meetingRoom: async () => openRoom });
GlobalStatic.context.push({ draw: () => <h1>Home</h1> });
onBackKey(() => GlobalStatic.context.back());
createRoot(root).render(
  <StrictMode>
    <AppLook>
      <PageStackView stack={GlobalStatic.context} />
    </AppLook>
  </StrictMode>,
);
window.room = room;
