import { openAddressBookInvite } from "../../app/addressbook/invite/openAddressBookInvite";
import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import { drawPages } from "../../app/components/look/drawPages";
import { KVConfig } from "../../app/core/KVConfig";
import { setDoors } from "../../app/core/navigation/doors";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { KVRouter } from "../../app/core/navigation/KVRouter";
import { SupportedLanguage } from "../../app/core/texts/SupportedLanguage";
import { openAiLab } from "../../app/me/lab/KVAiLaboratoryWidget";
import { onBackKey } from "../../app/platform/backKey";
import { connectHost } from "../../app/platform/channels/channels";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { openRoomChat } from "../../app/room/chat/KVIMChatContainerWidget";
import { openInviteSheet } from "../../app/room/controls/invite/InviteSheet";
import { openMemberList } from "../../app/room/controls/members/MemberList";
import { openMemberSheet } from "../../app/room/controls/members/MemberSheet";
import { openMoreMenu } from "../../app/room/controls/more/MoreMenu";
import { openRoom } from "../../app/room/openRoom";
import { openMeetingScore } from "../../app/room/score/openMeetingScore";
import { createHost } from "../../host/createHost";
import { enterAsGuest } from "../support/enterAsGuest";

/** The open room alone, without the pages before it. */
const room = {
  /** Joins a meeting as a guest and opens its room. */
  async enter(uid: string, token: string, meetingId: string, more: object = {}): Promise<void> {
    await KVRouter.pushMeetingRoom({ ...(await enterAsGuest(uid, token, meetingId)), ...more });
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
setDoors({
  meetingRoom: async () => openRoom,
  memberSheet: async () => openMemberSheet,
  memberList: async () => openMemberList,
  roomChat: async () => openRoomChat,
  moreMenu: async () => openMoreMenu,
  inviteSheet: async () => openInviteSheet,
  addressBookInvite: async () => openAddressBookInvite,
  aiLab: async () => openAiLab,
  meetingScore: async () => openMeetingScore,
});
GlobalStatic.context.push({ draw: () => <h1>Home</h1> });
onBackKey(() => GlobalStatic.context.back());
drawPages(root);
window.room = room;
