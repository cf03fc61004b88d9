import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { vi } from "vitest";
import type { MtgMemberStatusSchema } from "../../../../protocol/generated/global_pb";
import type { Value, ValueMap } from "../../../../protocol/values";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVToast } from "../../../core/KVToast";
import { signedIn } from "../../../core/signedIn";
import { KVLocaleManager } from "../../../core/texts/KVLocaleManager";
import { connectHost } from "../../../platform/channels/channels";
import { recordingHost } from "../../../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../../../requests/testServer";
import { CommonDataModel } from "../state/CommonDataModel";
import { RoomLoader } from "./RoomLoader";
import { startExchange } from "./startExchange";

/** The server's state of a meeting. A test can change it, with or without sending a push. */
interface TestMeeting {
  /** By their uids. */
  members: Record<string, Omit<MessageInitShape<typeof MtgMemberStatusSchema>, "member"> & { nick?: string }>;
  layout: string[];
  /** What the host allows everybody. */
  FAuthority: string;
  /** 2 when it is locked. */
  status: number;
}

const engineDone = Object.fromEntries(
  [
    "setVideoEncoderConfig",
    "stopLocalAudioStream",
    "switchAudioDenoise",
    "setAudioDenoiseMaskValue",
    "stopLocalVideoStream",
    "startVideoPreview",
    "stopVideoPreview",
    "setVideoCaptureOrientation",
    "enableBeauty",
    "setLocalVideoMirrorMode",
  ].map((method) => [method, 0]),
);

let stopLast = () => {};

/** An open room of the user "7" on a fake host. It closes when the next one opens. */
export function openTestRoom(first: Partial<TestMeeting> = {}) {
  stopLast();
  const meeting: TestMeeting = {
    members: { 7: { MemberFAuthority: 3 } },
    layout: [],
    FAuthority: "3",
    status: 1,
    ...first,
  };
  /** Requests that wait for the test, by name. */
  const held = new Map<string, Promise<void>>();
  const failing = new Set<string>();
  const orders: string[][] = [];
  const statuses = () =>
    Object.entries(meeting.members).map(([member, { nick: _, ...status }]) => ({ ...status, member }));

  /** Returns the state at the time of the request, or `undefined` if the request fails. */
  async function answer<Data>(name: string, read: () => Data): Promise<Data | undefined> {
    const data = failing.has(name) ? undefined : read();
    await held.get(name);
    return data;
  }

  const server: TestAnswers = {
    QueryMeetingOnlineMemberList: ({ memberlist }: { memberlist: string[] }) =>
      answer("QueryMeetingOnlineMemberList", () => ({
        memberStatus: statuses().filter(({ member }) => memberlist.includes(member)),
      })),
    QueryMeeting: () => ({ meetingStatus: { meetingid: "5", status: meeting.status } }),
    QueryLayout: () => answer("QueryLayout", () => ({ memberlist: meeting.layout })),
    QueryApplyMemberList: () => ({ infos: statuses().filter(({ sysNoteFlag }) => sysNoteFlag) }),
    CreateLayout: ({ memberlist }: { memberlist: string[] }) =>
      answer("CreateLayout", () => {
        orders.push(memberlist);
        meeting.layout = memberlist;
        return {};
      }),
  };

  async function chat(name: string, read: () => Value): Promise<Value> {
    const data = await answer(name, read);
    return { success: data !== undefined, code: 0, respMsg: "", data: data ?? null };
  }

  const uids = () => Object.keys(meeting.members).map(Number);
  const done = { success: true, code: 0, respMsg: "" };
  const host = recordingHost({
    portix_service: {
      sendRequestWithParameters: testServer(server),
      subscribeBroadcastWithParameters: { mResCode: 0 },
      unsubscribeBroadcastWithParameters: { mResCode: 0 },
    },
    portix_chatto: {
      init: done,
      addMemberObserver: done,
      removeMemberObserver: done,
      addChannelStateObserver: done,
      removeChannelStateObserver: done,
      setUserInfoInChatRoom: done,
      fetchMembers: () => chat("fetchMembers", () => uids().map((id) => ({ id }))),
      fetchOnlineUserInfoList: () =>
        chat("fetchOnlineUserInfoList", () =>
          uids().map((id) => ({ user: { id }, info: { nick: meeting.members[id]?.nick ?? `User${id}` } })),
        ),
      fetchBasicInfoInChatRoom: () =>
        chat("fetchBasicInfoInChatRoom", () => {
          const { FAuthority } = meeting;
          return { appExtra: JSON.stringify({ FAuthority, MeetingUrl: "https://site.example/m?pwd=ab" }) };
        }),
    },
    portixsonari: engineDone,
    portixlogger: { info: null, error: null, debug: null },
    portixtallyo: { reportMetrics: null },
  });
  connectHost(host);
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
  KVToast.loadingDismiss();
  PortixChatto.init({ appId: "1" });

  const room = new CommonDataModel({ meetingId: "5", roomId: "6", nick: "Me" });
  room.change({ hasJoinedMedia: true });
  const news = { onMeetingEnd: vi.fn(), onRoleChanged: vi.fn(), onKickOff: vi.fn(), leaveAndTell: vi.fn() };
  const stop = startExchange(room, new RoomLoader(room), news);
  stopLast = stop;

  async function settle(): Promise<void> {
    for (let turn = 0; turn < 12; turn += 1) await host.settle();
  }

  return {
    room,
    news,
    meeting,
    server,
    orders,
    failing,
    stop,
    settle,
    calls: host.calls,
    /** Holds a request back. Returns a function that lets it continue. */
    hold(name: string): () => void {
      let goOn = () => {};
      held.set(name, new Promise((resolve) => (goOn = resolve)));
      return () => {
        held.delete(name);
        goOn();
      };
    },
    /** A push of the servers. */
    async push<Message extends DescMessage>(message: Message, fields: MessageInitShape<Message>): Promise<void> {
      const broadcastData = {
        function: message.name,
        data: toBinary(message, create(message, { meetingid: "5", ...fields } as MessageInitShape<Message>)),
      };
      host.emit("portix_service_event", { broadcastName: "portix_service_broad_pushdata", broadcastData });
      await settle();
    },
    /** An event of the chat room. */
    async chat(methodName: string, data: ValueMap): Promise<void> {
      const broadcastName = `portix_chatto_${methodName === "onUpdateChannelState" ? "ChannelState" : "RoomMember"}_Observer_event`;
      host.emit("portix_chatto_event", { broadcastName, methodName, broadcastData: { chatRoomId: 6, ...data } });
      await settle();
    },
  };
}
