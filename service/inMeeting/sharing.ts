import { MeetingService } from "../../protocol/catalogue";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { forSignedIn } from "../calls/define";
import { Refusal } from "../ground/results";
import type { Seat } from "../rooms/Rooms";
import { endShareOf, startShareOf } from "../rooms/share";

const start = 0;

/** The app may report the end of a share after it has left. Then there is nothing to do. */
export const sharing = forSignedIn(
  MeetingService.vmtgMtgmgrUpdateMeetingShareStatus,
  ({ meetingid, operType, MemberFStatus: kind }, { service, connection }) => {
    const seat = service.rooms.seatOf(connection);
    const isInside = seat?.room.number === meetingid;
    if (operType !== start) {
      if (isInside) endShareOf(seat.room, seat.member.uid);
      return {};
    }
    if (!isInside) throw new Refusal(3630002);
    startSharing(seat, kind);
    return {};
  },
);

function startSharing({ room, member }: Seat, kind: number): void {
  const { MFShareScreen, MFWhiteboard } = MemberStatusFlag;
  if (kind !== MFShareScreen && kind !== MFWhiteboard) throw new Refusal(3600001);
  const { uid, rights } = member;
  if (!(rights & kind) || (room.share && room.share.uid !== uid)) throw new Refusal(3630002);
  if (room.share?.kind === kind) return;
  endShareOf(room, uid);
  room.save({ sharer: uid });
  startShareOf(room, uid, kind);
}
