import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import { ContentType } from "../../app/bridges/chatto/messages";
import type { ChatMessageListener, ChatRoomMemberObserver } from "../../app/bridges/chatto/observers";
import { PortixChatto } from "../../app/bridges/chatto/PortixChatto";
import { Portixfeedback } from "../../app/bridges/feedback/Portixfeedback";
import { PortixAcctra } from "../../app/bridges/PortixAcctra";
import { VideoRenderMode } from "../../app/bridges/sonari/choices";
import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import type { SonariEventHandler } from "../../app/bridges/sonari/SonariEventHandler";
import { SonariRenderView } from "../../app/bridges/sonari/SonariRenderView";
import type { Answer } from "../../app/bridges/wire/answers";
import { connectHost } from "../../app/platform/channels/channels";
import { files } from "../../app/platform/storage/files";
import { createHost } from "../../host/createHost";
import { buildFacts } from "../../protocol/build";

/** A member of a meeting who uses only the bridges. Tests control him. */
const person = {
  /** The events received so far, one line each. */
  heard: [] as string[],

  async signIn(account: string, password: string): Promise<void> {
    const { appId } = buildFacts;
    await PortixAcctra.initAcctra({ appId, platforms: [] });
    const { data, message } = await PortixAcctra.accountLogin({ account, password });
    if (!data) throw new Error(message);
    own.uid = data.uid;
    void PortixChatto.init({ appId });
    expectSuccess(await PortixChatto.open({ uid: data.uid, region: "cn", tags: [], token: "" }));
    await PortixSonari.createEngine({ appId, area: 0 });
  },

  async enter(room: string, password: string): Promise<void> {
    own.room = room;
    expectSuccess(await PortixChatto.joinChatRoom({ chatRoomId: room, extra: { JoinPasswd: password } }));
    PortixChatto.addChatRoomMemberObserver(ears);
    PortixChatto.addChatServiceMessageListener(ears, room);
    PortixSonari.addEventHandler(ears);
    const token = (await PortixAcctra.getOpt({ appId: buildFacts.appId })) ?? "";
    const code = await PortixSonari.joinRoom({ token, roomName: room, uid: own.uid });
    if (code !== 0) throw new Error(`The media room answered ${code}`);
    await PortixSonari.stopLocalVideoStream({ stopped: false });
  },

  async say(content: string): Promise<void> {
    const chatContent = { dataType: ContentType.Signal, content } as const;
    const sender = { type: "User", id: own.uid };
    const receiver = { type: "ChatRoom", id: own.room };
    expectSuccess(await PortixChatto.sendMessage({ sender, receiver, chatContent }));
  },

  /** Shows a member's camera in the view on the page. */
  async watch(uid: string): Promise<void> {
    const viewId = Number(document.querySelector("output")?.textContent);
    const cell = { x: 0, y: 0, width: 200, height: 200, index: 0 };
    await PortixSonari.setMultiVideoViewLayout({ videoPositions: [cell], viewId });
    await PortixSonari.setRemoteVideoCanvas({ uid, viewId, renderMode: VideoRenderMode.CLIP_TO_BOUNDS, seatIndex: 0 });
  },

  async leave(): Promise<void> {
    await PortixSonari.leaveRoom();
    expectSuccess(await PortixChatto.leaveChatRoom({ chatRoomId: own.room }));
    await PortixAcctra.logout();
  },

  async sendFeedback(comment: string): Promise<boolean> {
    await files.write("/temp/logs.zip", "log");
    const feedback = { appId: "kestova-portix", uid: own.uid, comment, contact: "", filePath: "/temp/logs.zip" };
    return Portixfeedback.post(feedback);
  },
};

const own = { uid: "0", room: "0" };

const ears: SonariEventHandler & ChatRoomMemberObserver & ChatMessageListener = {
  onJoinRoomSuccess: (uid, room) => hear(`${uid} is in the media room ${room}`),
  onRemoteVideoPlay: (uid) => hear(`${uid} is seen`),
  onUserOffline: (uid) => hear(`${uid} is gone`),
  onLeaveRoomWithStats: () => hear("left"),
  didJoinMembers: (_room, members) => hear(`${members} came`),
  didChatRoomMemberLeave: (_room, members) => hear(`${members} left`),
  afterReceivingMessage({ sender, chatContent }) {
    if (chatContent?.dataType === ContentType.Signal) hear(`${sender?.id} says ${chatContent.content}`);
  },
};

function hear(line: string): void {
  person.heard.push(line);
}

function expectSuccess({ success, code, message }: Answer): void {
  if (!success) throw new Error(`${code}: ${message}`);
}

function View() {
  const [viewId, setViewId] = useState<number>();
  const [isLarge, setLarge] = useState(false);
  return (
    <>
      <SonariRenderView className={isLarge ? "large" : "small"} onCreated={setViewId} />
      <output>{viewId}</output>
      <button type="button" onClick={() => setLarge(!isLarge)}>
        Change the size
      </button>
    </>
  );
}

declare global {
  interface Window {
    person: typeof person;
  }
}

connectHost(createHost());
window.person = person;
createRoot(document.getElementById("app") as HTMLElement).render(
  <StrictMode>
    <View />
  </StrictMode>,
);
