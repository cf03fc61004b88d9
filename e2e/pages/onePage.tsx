import { create } from "@bufbuild/protobuf";
import { openAddressBookInvite } from "../../app/addressbook/invite/openAddressBookInvite";
import { PortixAcctra } from "../../app/bridges/PortixAcctra";
import { drawPages } from "../../app/components/look/drawPages";
import { openWebPage } from "../../app/components/web/KVWebView";
import type { Doors } from "../../app/core/navigation/doors";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { signedIn } from "../../app/core/signedIn";
import { KVLocaleManager } from "../../app/core/texts/KVLocaleManager";
import { openFindPassword } from "../../app/login/password/KVFindPasswordWidget";
import { PageType } from "../../app/login/password/PageType";
import { openMyMeetRoom } from "../../app/me/room/KVMyMeetRoomPage";
import { showRecordAlert } from "../../app/meetings/detail/KVMeetingRecordWidget";
import { KVMeetingPBModel } from "../../app/meetings/KVMeetingPBModel";
import { openSchedule } from "../../app/meetings/schedule/KVMeetingCreateEditIndex";
import { onBackKey } from "../../app/platform/backKey";
import { connectHost } from "../../app/platform/channels/channels";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { UserInfo } from "../../app/session/UserInfo";
import { UserModel } from "../../app/session/UserModel";
import { createHost } from "../../host/createHost";
import { MeetingSummaryInfoSchema } from "../../protocol/generated/global_pb";

/** A minimal app for pages that cannot be reached from the first page. */
const onePage = {
  openWebPage: (options: Parameters<typeof openWebPage>[0]) => void openWebPage(options),
  register: () => openFindPassword(PageType.PAGE_REGISTER),
  chooseColleagues: (meeting: Doors["addressBookInvite"]) =>
    void GlobalStatic.context.push(openAddressBookInvite(meeting)),
  async meetings() {
    const { allMeetings } = KVMeetingPBModel;
    return (await allMeetings.refresh()) && allMeetings.meetings.map(({ title }) => title);
  },
  /** Opens the form for a new meeting, or for the one with that title. */
  planMeeting(title?: string) {
    const meetingInfo = KVMeetingPBModel.allMeetings.meetings.find((meeting) => meeting.title === title);
    GlobalStatic.context.push(openSchedule(meetingInfo ? { meetingInfo } : {}));
  },
  openMyRoom: () => void GlobalStatic.context.push(openMyMeetRoom()),
  showRecord: (meetingId: string, title: string) =>
    showRecordAlert(create(MeetingSummaryInfoSchema, { meetingId, title })),
  uid: () => signedIn.uid,
  email: () => UserInfo.userInfo.email,
  async signIn(account: string, password: string): Promise<void> {
    const { data: user } = await PortixAcctra.accountLogin({ account, password });
    if (user) await UserModel.userModelStore.loginSuccess(user);
  },
};

declare global {
  interface Window {
    onePage: typeof onePage;
  }
}

const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
connectHost(createHost());
KVLocaleManager.localeManager.setLocale("en_US");
GlobalStatic.context.push({ draw: () => <h1>Home</h1> });
onBackKey(() => GlobalStatic.context.back());
window.onePage = onePage;
drawPages(root);
