import { autorun } from "mobx";
import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import { drawPages } from "../../app/components/look/drawPages";
import { setDoors } from "../../app/core/navigation/doors";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { PageStack } from "../../app/core/navigation/PageStack";
import { PageStackView } from "../../app/core/navigation/PageStackView";
import { signedIn } from "../../app/core/signedIn";
import { KVLocaleManager } from "../../app/core/texts/KVLocaleManager";
import { connectHost } from "../../app/platform/channels/channels";
import type { AppSide } from "../../app/platform/channels/Host";
import { frame, wide } from "../../app/platform/frame/frame";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { openRoomChat } from "../../app/room/chat/KVIMChatContainerWidget";
import { openInviteSheet } from "../../app/room/controls/invite/InviteSheet";
import { openMemberList } from "../../app/room/controls/members/MemberList";
import { openMemberSheet } from "../../app/room/controls/members/MemberSheet";
import { openMoreMenu } from "../../app/room/controls/more/MoreMenu";
import { IMMessageBaseModel } from "../../app/room/core/chat/IMMessageBaseModel";
import { LivingModeMixin } from "../../app/room/core/modes/LivingModeMixin";
import type { RoomController } from "../../app/room/core/RoomController";
import { RoomMedia } from "../../app/room/core/RoomMedia";
import { RoomProvider } from "../../app/room/core/RoomProvider";
import { CommonDataModel } from "../../app/room/core/state/CommonDataModel";
import type { OnlineUser } from "../../app/room/core/state/OnlineUser";
import { Room } from "../../app/room/Room";
import { MediaEngine } from "../../host/media/MediaEngine";
import type { ScreenPicker } from "../../host/media/ScreenPicker";
import { sonariChannel } from "../../host/media/sonariChannel";
import type { ValueMap } from "../../protocol/values";

/** A grid with any number of members. Their videos are drawn here and shown by the real engine. */
let app: AppSide;
const emit = (broadcastName: string, broadcastData: object) =>
  setTimeout(() => app.emit("portixsonari_event_channel", { broadcastName, broadcastData }));
const engine = new MediaEngine({ call: async () => null, ticket: async () => "" }, emit);
const sonari = sonariChannel(engine, {} as ScreenPicker);
/** Every call to the engine since the page opened. */
const calls: { method: string; args: ValueMap }[] = [];

connectHost({
  connected: (side) => {
    app = side;
  },
  invoke(channel, method, args) {
    if (channel !== "portixsonari") return null;
    calls.push({ method, args: args as ValueMap });
    return sonari[method]?.(args as ValueMap) ?? null;
  },
  fillView: engine.videos.fillView,
});
await PortixSonari.createEngine({ appId: "1", area: 1 });

const ownUid = "1";
signedIn.change({ uid: ownUid });
const dataModel = new CommonDataModel({ meetingId: "1", roomId: "1" });
new RoomMedia(dataModel, { onRecordScreen: () => {} }).register();

/** A video in its own colour with a moving bar. */
function film(index: number, width: number, height: number): MediaStreamTrack {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const pen = canvas.getContext("2d") as CanvasRenderingContext2D;
  const hue = index * 67;
  let frame = 0;
  setInterval(() => {
    frame += 1;
    const sky = pen.createLinearGradient(0, 0, width, height);
    sky.addColorStop(0, `hsl(${hue} 55% 72%)`);
    sky.addColorStop(1, `hsl(${hue + 40} 45% 32%)`);
    pen.fillStyle = sky;
    pen.fillRect(0, 0, width, height);
    pen.fillStyle = "#fff8";
    pen.fillRect(0, (frame * 8) % height, width, 12);
  }, 50);
  return canvas.captureStream(20).getVideoTracks()[0] as MediaStreamTrack;
}

const tracks = new Map<string, MediaStreamTrack>();

/** Whether a member's video is visible anywhere. */
function isSeen(uid: string): boolean {
  const { innerHeight } = window;
  return [...document.querySelectorAll("video")].some((video) => {
    const { top, bottom, width } = video.getBoundingClientRect();
    const plays = (video.srcObject as MediaStream | null)?.getTracks().includes(tracks.get(uid) as MediaStreamTrack);
    return plays && width > 0 && top < innerHeight && bottom > 0 && getComputedStyle(video).visibility === "visible";
  });
}

const grid = {
  dataModel,
  emit,
  isSeen,
  /** The members whom the engine was last told to receive. */
  received(): string[] {
    const told = calls.filter(({ method }) => method === "stopRemoteVideoStream").map(({ args }) => args);
    return [...new Map(told.map(({ uid, stopped }) => [String(uid), !stopped]))].flatMap(([uid, on]) =>
      on ? uid : [],
    );
  },
  /**
   * Counts, frame by frame, how often a member's video disappears. The returned function ends this and returns the
   * count.
   */
  countBlinks(uid: string): () => number {
    let blinks = 0;
    let goesOn = true;
    const look = () => {
      if (!isSeen(uid)) blinks += 1;
      if (goesOn) requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    return () => {
      goesOn = false;
      return blinks;
    };
  },
  /** Adds members who may send video. A member without `shape` has the camera off. */
  add(
    members: { uid: string; userName: string; shape?: [width: number, height: number] }[],
    draw: (index: number, width: number, height: number) => MediaStreamTrack = film,
  ): void {
    for (const [index, { uid, userName, shape }] of members.entries()) {
      const user = uid === ownUid ? dataModel.self : dataModel.members.add(uid);
      user.change({ userName, authority: 3, joinTime: uid.padStart(9, "0"), networkStatus: 1 });
      if (!shape) continue;
      const track = draw(index, ...shape);
      tracks.set(uid, track);
      const [width, height] = shape;
      if (uid === ownUid) engine.videos.setOwnPicture(track, false);
      else engine.videos.setPicture(uid, { track, on: true });
      dataModel.members.setUserVideoSize(uid, { width, height });
      dataModel.members.setUserVideoStop(uid, false);
    }
  },
};

declare global {
  interface Window {
    grid: typeof grid;
  }
}

const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
wide(true);
setDoors({
  memberSheet: async () => openMemberSheet,
  memberList: async () => openMemberList,
  roomChat: async () => openRoomChat,
  moreMenu: async () => openMoreMenu,
  inviteSheet: async () => openInviteSheet,
});
KVLocaleManager.localeManager.setLocale(navigator.language.startsWith("zh") ? "zh_CN" : "en_US");
const stack = new PageStack(() => frame.side > 0);
autorun(() => frame.change({ beside: stack.isSplit }));
stack.push({ draw: () => <Room /> });
const room = {
  dataModel,
  context: stack,
  livingMode: new LivingModeMixin(),
  exit: { isLeavingRoom: false },
  sharing: {},
  toggleHover: () => dataModel.change({ isHoverShowing: !dataModel.isHoverShowing }),
  onMoreActionTap: ({ userId }: OnlineUser) => openMemberSheet({ uid: userId }, stack),
} as unknown as RoomController;
Object.assign(room, { imMessageBaseModel: new IMMessageBaseModel(room) });
GlobalStatic.context.push({
  draw: () => (
    <RoomProvider value={room}>
      <PageStackView stack={stack} />
    </RoomProvider>
  ),
});
drawPages(root);
window.grid = grid;
