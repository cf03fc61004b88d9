import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { VmtgMtgmgrUpdateMeetingShareStatusSchema } from "../../protocol/generated/broadcast_pb";
import type { Value, ValueMap } from "../../protocol/values";
import type { Ground } from "../ground/Ground";
import { runAlone } from "../ground/log";
import { endStay } from "../store/attendance";
import { changeMeeting, type Meeting, type TemplateInfo, templateOf } from "../store/meetings";
import { BoardFile } from "./BoardFile";
import type { Connection } from "./Connection";
import { type Audience, EventLog, type Hearing, isFor } from "./EventLog";
import type { Whiteboard } from "./Whiteboard";

/** One media stream, as its owner last described it. */
export type Stream = {
  audio: boolean;
  video: boolean;
  width: number;
  height: number;
  rotation: number;
};

/** A user with a seat in the room. */
export interface Member {
  readonly uid: string;
  readonly guest: boolean;
  readonly device: string;
  deviceType: string;
  readonly joined: number;
  /** `undefined` while he is cut off. */
  connection: Connection | undefined;
  /** Cancels the timer that frees the seat of a member who does not come back. */
  patience: (() => void) | undefined;
  readonly info: { nick?: string; photo?: string };
  /** What he may use, as bits of MemberStatusFlag. */
  rights: number;
  /** What he asks for: 1 microphone, 2 camera. */
  requests: number;
  readonly streams: Map<string, Stream>;
  readonly hears: Hearing;
}

/** The meeting's side of a media server. Without one, media run between the browsers. */
export interface MediaRelay {
  /** Browsers that use temporal layers must send their video in one size. */
  readonly mixesLayers: boolean;
  /** A stream, its state or its owner's rights have changed. */
  follow(): void;
  /** A stream has ended. */
  end(uid: string): void;
  /** Takes a signal from the stream's browser to the server. Throws if it makes no sense. */
  receive(uid: string, data: Value): void;
  /** The meeting is over. */
  close(): void;
}

/** An open meeting. Everything in it changes in synchronous steps. */
export class Room {
  readonly members = new Map<string, Member>();
  readonly template: TemplateInfo;
  /** Users who lost their seat and may still come back, with the last event before they first joined. */
  readonly missing = new Map<string, number>();
  /** Those among them who count as new ones if they are guests, because the host has removed somebody since. */
  readonly newcomers = new Set<string>();
  /** The id of each user's last chat line. */
  readonly lastLines = new Map<string, string>();
  media: MediaRelay | undefined;
  share: { uid: string; kind: number } | undefined;
  /** The videos in the host's order. */
  layout: string[] = [];
  whiteboard: Whiteboard | undefined;
  readonly boardFile: BoardFile;
  /** The app's own number for push groups. Pushes repeat it. */
  groupType = 0;

  constructor(
    readonly ground: Ground,
    readonly meeting: Meeting,
    readonly events = new EventLog(),
  ) {
    this.template = templateOf(meeting);
    this.boardFile = new BoardFile(ground.settings.dataFolder, meeting.number);
  }

  get number(): string {
    return this.meeting.number;
  }

  /** `undefined` while the host is not inside. */
  get host(): Member | undefined {
    return this.members.get(this.meeting.host);
  }

  /** Changes what is stored of the meeting. */
  save(changes: Partial<Omit<Meeting, "number">>): void {
    changeMeeting(this.ground.store, this.number, changes);
    Object.assign(this.meeting, changes);
  }

  /** Stores that a member has left. If that fails, he leaves all the same. */
  noteLeave(uid: string): void {
    const { store, log } = this.ground;
    runAlone(log, () => endStay(store, this.number, uid, Date.now()));
  }

  /** Pushes a message to all subscribers, also to the member who caused it. */
  push<Message extends DescMessage>(message: Message, fields: MessageInitShape<Message>): void {
    this.pushBytes("kestova_meeting", message.name, toBinary(message, create(message, fields)));
  }

  pushBytes(server: string, name: string, data: Uint8Array): void {
    const push = { uid: 0, groupType: this.groupType, groupId: Number(this.number), server, function: name };
    this.tell({ kind: "push" }, "portix_service_event", {
      broadcastName: "portix_service_broad_pushdata",
      broadcastData: { ...push, prototype: "protobuf", data },
    });
  }

  /** Tells the chat room's members about one of them. */
  memberEvent(methodName: string, data: ValueMap, audience: Omit<Audience, "kind"> = {}): void {
    this.tell({ kind: "chat", ...audience }, "portix_chatto_event", memberEvent(this.number, methodName, data));
  }

  pushShareEnd(uid: string): void {
    const ended = { uid, meetingid: this.number, operType: 1, memberFStatus: 0 };
    this.push(VmtgMtgmgrUpdateMeetingShareStatusSchema, ended);
  }

  tellLeave(uid: string): void {
    this.memberEvent("didChatRoomMemberLeave", { members: [{ id: Number(uid) }] }, { except: uid });
  }

  tell(audience: Audience, channel: string, data: ValueMap): void {
    const frame = this.events.add({ ch: channel, d: data }, audience);
    for (const { uid, hears, connection } of this.members.values()) {
      if (hears[audience.kind] !== undefined && isFor(audience, uid)) connection?.send(frame);
    }
  }
}

export function memberEvent(room: string, methodName: string, data: ValueMap = {}): ValueMap {
  return {
    broadcastName: "portix_chatto_RoomMember_Observer_event",
    methodName,
    broadcastData: { chatRoomId: Number(room), ...data },
  };
}
