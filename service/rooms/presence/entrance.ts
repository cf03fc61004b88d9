import { RoomTemplateInfoFlag } from "../../../protocol/generated/global_pb";
import type { Ground } from "../../ground/Ground";
import type { ResultCode } from "../../ground/results";
import { isInvited } from "../../store/invitations";
import { findMeeting, isKeptOut, type Meeting, MeetingStatus, statusWhenEmpty, templateOf } from "../../store/meetings";
import type { Identity } from "../Connection";
import type { Rooms } from "../Rooms";

/** Whether a user may join: with this password, without one if it is "", or not at all. */
type Entrance = { meeting: Meeting; password: string } | { refused: ResultCode };

/** Decides who may join a meeting. The first rule that applies counts. */
export function entranceFor(
  rooms: Rooms,
  { store }: Ground,
  { uid, guest, device }: Identity,
  number: string,
): Entrance {
  const room = rooms.find(number);
  const meeting = room?.meeting ?? findMeeting(store, number);
  if (!meeting) return { refused: 3630010 };
  if (!room && statusWhenEmpty(meeting) !== MeetingStatus.waiting) return { refused: 3630012 };
  const free = { meeting, password: "" };
  if (room?.members.has(uid)) return free;

  const { roomTemplateAuthority, maxmember, joinpasswd } = templateOf(meeting);
  const allows = (flag: RoomTemplateInfoFlag) => (roomTemplateAuthority & flag) !== 0;
  const wasRemoved = isKeptOut(store, number, uid, guest ? device : "");
  // Also if somebody whom she made host by mistake has removed her.
  if (uid === meeting.organiser) return free;
  if (wasRemoved && !allows(RoomTemplateInfoFlag.TFAllowRejoin)) return { refused: 3630017 };
  if (uid === meeting.host) return free;
  // A user who was cut off may come back.
  if (!wasRemoved && room?.missing.has(uid) && !(guest && room.newcomers.has(uid))) return free;
  if (meeting.status === MeetingStatus.waiting && !allows(RoomTemplateInfoFlag.TFAllowPrejoin)) {
    return { refused: 3630011 };
  }
  if (meeting.locked) return { refused: 3630013 };
  if (room && room.members.size >= maxmember) return { refused: 3630015 };
  return { meeting, password: isInvited(store, number, uid) ? "" : joinpasswd };
}
