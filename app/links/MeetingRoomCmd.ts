import { KVRoleChangeDialog } from "../components/readyDialogs/KVRoleChangeDialog";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { KVLogger } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { getLocale } from "../core/texts/KVLocale";
import { alreadyJoinedText } from "../meetings/join/joinedMeetings";
import { joinMeeting, refusedInvitation } from "../meetings/join/joinMeeting";
import type { Invitation } from "../meetings/join/readInvitation";
import { signInAsGuest } from "../meetings/join/signInAsGuest";
import { KVUserInfoPBModel } from "../session/KVUserInfoPBModel";
import { keptLink } from "../session/keptLink";
import { keptName } from "../session/keptName";
import { UserInfo } from "../session/UserInfo";
import { UserModel } from "../session/UserModel";

/** An invitation that contains a meeting number. */
type MeetingInvitation = Omit<Invitation, "shareId" | "meetingId"> & { meetingId: string };

export const MeetingRoomCmd = {
  /**
   * Joins the meeting of an invitation. A guest is signed in just for it. Returns the reason if the user cannot join.
   * `onAnswered` is called when the meeting has answered. Rejects if `signal` is aborted before that.
   */
  async execute(
    invitation: MeetingInvitation,
    { isGuest, signal, onAnswered }: { isGuest: boolean; signal: AbortSignal; onAnswered: () => void },
  ): Promise<string | undefined> {
    const { meetingId, password, disableMic, disableCamera } = invitation;
    KVLogger.logInfo(` kestova://jump meetingId : ${meetingId} ${meetingRoomManager.meetingId}`, "MeetingRoom");
    if (await isInMeeting(meetingId)) return undefined;
    if (!isGuest && !UserModel.userModelStore.isLogined) return getLocale("User_not_login");
    // A new user must enter his name first. After that, the link is followed again.
    if (!isGuest && UserInfo.userInfo.isNew) return undefined;
    const refusal = isGuest ? await signInAsGuest(signal) : undefined;
    if (refusal) return refusal;
    const nick = keptName.in(meetingId) || (isGuest ? "" : await ownNick());
    signal.throwIfAborted();
    // Another room may have opened meanwhile.
    if (await isInMeeting(meetingId)) return undefined;

    const refused = { meetingId, password };
    const reason = await joinMeeting(
      { meetingId, nick, closeMic: true, closeCamera: true, source: "fromLink" },
      {
        password,
        isGuest,
        signal,
        async askPassword() {
          const source = "fromLink";
          await openDoor("joinMeeting", {
            meetingId,
            showMeetingIdInput: false,
            disableMic,
            disableCamera,
            nick,
            source,
          });
          return undefined;
        },
        // The join page will ask for the new one.
        onWrongPassword() {
          refused.password = "";
        },
        onAnswered,
      },
    );
    if (reason) refusedInvitation.current = refused;
    // Another room may also have opened during the join itself.
    if (!reason && !meetingRoomManager.isInMeeting(meetingId)) await isInMeeting(meetingId);
    return reason;
  },
};

function dropLink(): void {
  keptLink.meetingUrl = "";
}

/** Whether the user is already in a meeting, in any tab. If so, tells him and deletes the link. */
async function isInMeeting(meetingId: string): Promise<boolean> {
  const text = await alreadyJoinedText(meetingId);
  if (!text) return false;
  dropLink();
  KVRoleChangeDialog.show(text);
  return true;
}

async function ownNick(): Promise<string> {
  const { userInfo } = UserInfo;
  if (!userInfo.nick) await KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
  return userInfo.nick;
}
