import type { Ground } from "../../ground/Ground";
import type { Connection } from "../Connection";
import type { Rooms, Seat } from "../Rooms";
import { freeSeat } from "../seats";
import { endShareOfPage, nextOwner } from "../share";
import { endStreamsOf } from "../streams";

/** The code that browsers send when a page is closed or reloaded. After any other code, the page may come back. */
const pageClosed = 1001;

/** Keeps the seat for its owner for a while. `why` is the code with which the connection has closed, if it has. */
export function loseConnection(
  rooms: Rooms,
  ground: Ground,
  connection: Connection,
  why: number | "signed in elsewhere",
): void {
  const seat = rooms.seatOf(connection);
  if (!seat) return;
  const { room, member } = seat;
  const { seatAfterClose, seatAfterLoss, boardAfterLoss } = ground.settings.times;
  rooms.takeBack(member);
  if (why === pageClosed || why === "signed in elsewhere") {
    endShareOfPage(room, member.uid);
    endStreamsOf(room, member, "quit");
  }
  if (why === pageClosed) holdSeat(rooms, ground, seat, seatAfterClose, seatAfterLoss);
  // On another device, he has to find the meeting first: that takes longer than a reload.
  else holdSeat(rooms, ground, seat, seatAfterLoss, boardAfterLoss);
}

/** Gives a member so many seconds to come back, and again as many while the whiteboard would close without him. */
export function holdSeat(rooms: Rooms, ground: Ground, seat: Seat, seconds: number, secondsWithBoard: number): void {
  const { room, member } = seat;
  member.patience = ground.timers.after(seconds, () => {
    // Decided only now: the others may have lost their connections just after him.
    const wouldClose = room.whiteboard && room.share?.uid === member.uid && !nextOwner(room, member)?.connection;
    if (wouldClose && secondsWithBoard > seconds) holdSeat(rooms, ground, seat, seconds, secondsWithBoard - seconds);
    else giveUp(rooms, seat);
  });
}

function giveUp(rooms: Rooms, seat: Seat): void {
  const { room, member } = seat;
  room.missing.set(member.uid, member.hears.chat ?? 0);
  freeSeat(rooms, seat, "dropped", () => room.tellLeave(member.uid));
}
