type InBothLanguages<Text> = { en: Text; zh: Text };

/** What invitations say. An empty text leaves the words to the app; "##AAAAA##" stands for the meeting number. */
export type InvitationTexts = InBothLanguages<{
  inviteMeeting: { isShow: number; download: string; joinMeetingDesc: string; desc: string };
  inviteDownload: { isShow: number; actionDesc: string; actionIcon: string; wechatDesc: string; actionAlert: string };
  WechatNum: string;
}>;

const inviteDownload = { isShow: 1, actionDesc: "", actionIcon: "", wechatDesc: "" };

export const defaultInvitationTexts: InvitationTexts = {
  en: {
    inviteMeeting: {
      isShow: 1,
      download: "",
      joinMeetingDesc: "You are invited to a Kestova meeting. Open this link to join:",
      desc: "Without the link: open Kestova, tap Join and enter the meeting number ##AAAAA##.",
    },
    inviteDownload: {
      ...inviteDownload,
      actionAlert: "Let's meet on Kestova: video meetings in the browser, with nothing to install.",
    },
    WechatNum: "",
  },
  zh: {
    inviteMeeting: {
      isShow: 1,
      download: "",
      joinMeetingDesc: "邀请您参加 Kestova 会议，点击链接入会：",
      desc: "没有链接时，请打开 Kestova，点击加入会议并输入会议号 ##AAAAA##。",
    },
    inviteDownload: { ...inviteDownload, actionAlert: "来 Kestova 开视频会议吧：在浏览器中即可使用，无需安装。" },
    WechatNum: "",
  },
};

/** What a new version brings. The app shows it before it updates itself. */
export type UpdateTexts = InBothLanguages<string>;

export const defaultUpdateTexts: UpdateTexts = {
  en: "This version fixes faults and makes meetings smoother.",
  zh: "修复已知问题，提升会议体验。",
};
