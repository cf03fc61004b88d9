import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { realUid, screenUid } from "../../protocol/uids";
import type { Value, ValueMap } from "../../protocol/values";
import { type Method, type Methods, textOf } from "../calls/Method";
import type { Caller } from "../calls/Service";
import { CallError } from "../rooms/Connection";
import type { Stream } from "../rooms/Room";
import type { Seat } from "../rooms/Rooms";
import { addStream, changeStream, endStream, streamsBeside } from "../rooms/streams";
import { findGuest } from "../store/guests";

const badToken = 10002;
const wrongUid = 10004;
const notNow = 10000;

/** The description of a connection with a hundred voices has 60 KB. */
const largestSignal = 200_000;

/** Lets streams into a meeting, relays signals to other browsers or a media server, and tells who sends what. */
export const mediaMethods: Methods = {
  /** The call may include the stream's state: after a lost connection, the browser does not report it again. */
  join(args, caller) {
    const { token, roomName, uid } = args;
    const seat = caller.service.rooms.seatOf(caller.connection);
    if (!seat || textOf(roomName) !== seat.room.number) return { code: notNow };
    const { room, member } = seat;
    const stream = textOf(uid);
    if (stream !== member.uid && stream !== screenUid(member.uid)) return { code: wrongUid };
    if (!provesUid(caller, member.uid, textOf(token))) return { code: badToken };
    const sharesScreen = room.share?.uid === member.uid && room.share.kind === MemberStatusFlag.MFShareScreen;
    if (stream !== member.uid && !sharesScreen) return { code: notNow };
    addStream(room, member, stream);
    changeStream(room, member, stream, stateOf(args));
    if (typeof args.down === "string") room.media?.receive(stream, { down: args.down });
    // Passwords of TURN servers are for members only.
    const { iceServers } = caller.service.settings;
    const way = { hasMediaServer: room.media !== undefined, mixesLayers: room.media?.mixesLayers ?? false };
    return { code: 0, streams: streamsBeside(seat), ...way, iceServers };
  },

  state: forOwnStream((args, { room, member }, uid) => changeStream(room, member, uid, stateOf(args))),

  /** Passes data unread to another browser, or to the media server. */
  signal: forOwnStream(({ to, data = null }, { room }, from) => {
    if (JSON.stringify(data).length > largestSignal) throw new CallError("too large", "A signal may have 200 KB");
    // Browsers that use a media server take every signal for one of the server's.
    if (room.media) return room.media.receive(from, data);
    const receiver = /^\d{1,19}$/.test(textOf(to)) ? room.members.get(realUid(textOf(to))) : undefined;
    if (!receiver?.streams.has(textOf(to))) return;
    const broadcastData = { from, to: textOf(to), data };
    receiver.connection?.send({ ch: "media", d: { broadcastName: "signal", broadcastData } });
  }),

  leave({ uid }, { service, connection }) {
    const seat = service.rooms.seatOf(connection);
    if (seat?.member.streams.has(textOf(uid))) endStream(seat.room, textOf(uid), "quit");
    return { code: 0 };
  },
};

function stateOf({ audio, video, width, height, rotation }: ValueMap): Stream {
  const size = (value: Value | undefined) => (typeof value === "number" ? value : 0);
  const shape = { width: size(width), height: size(height), rotation: size(rotation) };
  return { audio: audio === true, video: video === true, ...shape };
}

function forOwnStream(act: (args: ValueMap, seat: Seat, uid: string) => void): Method {
  return (args, { service, connection }) => {
    const seat = service.rooms.seatOf(connection);
    const uid = textOf(args.uid);
    if (!connection.identity) return { code: 3640002 };
    if (!seat?.member.streams.has(uid)) return { code: 3630002 };
    act(args, seat, uid);
    return { code: 0 };
  };
}

/** Accounts show a one-time ticket, guests their token. */
function provesUid({ service, connection }: Caller, uid: string, token: string): boolean {
  if (connection.identity?.guest) return findGuest(service.store, uid, token) !== undefined;
  return service.tickets.login.use(token) === uid;
}
