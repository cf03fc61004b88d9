import type { Ground } from "../../ground/Ground";
import type { Connection } from "../Connection";
import type { Rooms, Seat } from "../Rooms";
import { freeSeat } from "../seats";
import { endShareOfPage } from "../share";
import { endStreamsOf } from "../streams";

/** The code that browsers send when a page is closed or reloaded. After any other code, the page may come back. */
const pageClosed = 1001;

/** Keeps the seat for its owner for a while. */
export function loseConnection(rooms: Rooms, ground: Ground, connection: Connection, code: number): void {
  const seat = rooms.seatOf(connection);
  if (!seat) return;
  const { room, member } = seat;
  const { seatAfterClose, seatAfterLoss } = ground.settings.times;
  rooms.takeBack(member);
  if (code === pageClosed) {
    endShareOfPage(room, member.uid);
    endStreamsOf(room, member, "quit");
    giveUpAfter(seatAfterClose, rooms, ground, seat);
  } else holdSeat(rooms, ground, seat, seatAfterLoss);
}

/** Gives a member so many seconds to come back, or more while his whiteboard runs. */
export function holdSeat(rooms: Rooms, ground: Ground, seat: Seat, seconds: number): void {
  const { whiteboard, meeting } = seat.room;
  const hasBoard = whiteboard && meeting.sharer === seat.member.uid;
  giveUpAfter(hasBoard ? ground.settings.times.boardAfterLoss : seconds, rooms, ground, seat);
}

function giveUpAfter(seconds: number, rooms: Rooms, { timers }: Ground, seat: Seat): void {
  const { room, member } = seat;
  member.patience = timers.after(seconds, () => {
    room.missing.set(member.uid, member.hears.chat ?? 0);
    freeSeat(rooms, seat, "dropped", () => room.tellLeave(member.uid));
  });
}
