import { KVConfig } from "../core/KVConfig";
import { type Leads, setDoors } from "../core/navigation/doors";

/** Sets where each door leads. The dynamic imports load a feature when its door is first used. */
export function hangDoors(): void {
  setDoors({
    ...(KVConfig.isLabOpen && { developerLab: async () => (await import("./lab/KVLabIndex")).openLab }),
    meetingRoom: async () => (await import("../room/openRoom")).openRoom,
    memberSheet: async () => (await import("../room/controls/members/MemberSheet")).openMemberSheet,
    memberList: async () => (await import("../room/controls/members/MemberList")).openMemberList,
    moreMenu: async () => (await import("../room/controls/more/MoreMenu")).openMoreMenu,
    roomChat: async () => (await import("../room/chat/KVIMChatContainerWidget")).openRoomChat,
    inviteSheet: async () => (await import("../room/controls/invite/InviteSheet")).openInviteSheet,
    meetingScore: async () => (await import("../room/score/openMeetingScore")).openMeetingScore,
    addressBookInvite: async () => (await import("../addressbook/invite/openAddressBookInvite")).openAddressBookInvite,
    scheduleMeeting: async () => (await import("../meetings/schedule/KVMeetingCreateEditIndex")).openSchedule,
    joinMeeting: async () => (await import("../meetings/join/joinPages")).openJoinPage,
    aiLab: async () => (await import("../me/lab/KVAiLaboratoryWidget")).openAiLab,
    feedback: async () => (await import("../me/feedback/KVFeedbackPage")).openFeedback,
    contactUs: async () => (await import("../me/feedback/KVContactUsPage")).openContactUs,
    modifyPassword: async () => (await import("../login/password/KVFindPasswordWidget")).openModifyPassword,
    anonymousJoin: async () => (await import("../meetings/join/joinPages")).openAnonymousJoinPage,
    joinByLink: async () => {
      const { JumpManager } = await import("../links/JumpManager");
      return (facts) => void JumpManager.go(facts);
    },
  } satisfies Required<Omit<Leads, "developerLab">>);
}
