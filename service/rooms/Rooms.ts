import type { Ground } from "../ground/Ground";
import { closeMeeting, type Meeting, MeetingStatus, statusWhenEmpty } from "../store/meetings";
import type { Connection } from "./Connection";
import { EventLogs } from "./EventLog";
import { type MediaRelay, type Member, Room } from "./Room";

export interface Seat {
  room: Room;
  member: Member;
}

/** The open rooms, and which seat each connection holds. */
export class Rooms {
  readonly logs = new EventLogs();
  private readonly open = new Map<string, Room>();
  private readonly seats = new Map<Connection, Seat>();
  private readonly closing = new Map<Room, () => void>();

  constructor(
    private readonly ground: Ground,
    private readonly openMedia?: (room: Room) => MediaRelay,
  ) {}

  find(number: string): Room | undefined {
    return this.open.get(number);
  }

  /** Finds or opens the room of a meeting. An empty room closes after a while. */
  openFor(meeting: Meeting): Room {
    const standing = this.open.get(meeting.number);
    if (standing) return standing;
    const room = new Room(this.ground, meeting, this.logs.begin());
    room.media = this.openMedia?.(room);
    this.open.set(meeting.number, room);
    room.save({ status: MeetingStatus.running });
    this.closeIfEmpty(room);
    return room;
  }

  /** The size of the whiteboards in all open meetings of an organiser, in bytes. */
  boardsOf(organiser: string): number {
    const own = [...this.open.values()].filter(({ meeting }) => meeting.organiser === organiser);
    return own.reduce((size, { whiteboard }) => size + (whiteboard?.size ?? 0), 0);
  }

  seatOf(connection: Connection): Seat | undefined {
    return this.seats.get(connection);
  }

  /**
   * The seat of the connection's user in that room, also if he was cut off and has not taken it back yet. A seat that
   * another page of the user holds does not count.
   */
  ownSeatIn(number: string, connection: Connection): Seat | undefined {
    const room = this.open.get(number);
    const member = connection.identity && room?.members.get(connection.identity.uid);
    const isFree = !member?.connection || member.connection === connection;
    return room && member && isFree ? { room, member } : undefined;
  }

  /** Gives a seat to a connection, and takes it from the former one. */
  give(seat: Seat, connection: Connection): void {
    this.takeBack(seat.member);
    seat.member.patience?.();
    this.keepOpen(seat.room);
    seat.member.connection = connection;
    this.seats.set(connection, seat);
  }

  takeBack(member: Member): void {
    if (member.connection) this.seats.delete(member.connection);
    member.connection = undefined;
  }

  /** A meeting as lists show it. It no longer runs when all have left, although its room stays open for a while. */
  seenFromOutside(meeting: Meeting): Meeting {
    if (this.open.has(meeting.number) && !this.isLeft(meeting)) return meeting;
    return { ...meeting, locked: 0, status: statusWhenEmpty(meeting, "listed") };
  }

  /** Closes the room of a meeting at once if everybody has left it. */
  closeIfLeft(meeting: Meeting): void {
    const room = this.open.get(meeting.number);
    if (room && this.isLeft(meeting)) this.close(room);
  }

  private isLeft({ number }: Meeting): boolean {
    return this.open.get(number)?.members.size === 0;
  }

  closeIfEmpty(room: Room): void {
    if (room.members.size > 0 || this.closing.has(room)) return;
    const { settings, timers } = this.ground;
    const close = () => this.close(room);
    this.closing.set(room, timers.after(settings.times.emptyRoom, close));
  }

  /** Cancels the timer that closes an empty room. */
  keepOpen(room: Room): void {
    this.closing.get(room)?.();
    this.closing.delete(room);
  }

  close(room: Room, why: "left" | "endedByHost" = "left"): void {
    this.keepOpen(room);
    this.open.delete(room.number);
    this.logs.end(room.events);
    room.media?.close();
    room.boardFile.remove();
    closeMeeting(this.ground.store, room.meeting, why);
  }
}
