import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import { KVConfig } from "../../app/core/KVConfig";
import { connectHost } from "../../app/platform/channels/channels";
import { RoomRequestModel } from "../../app/requests/RoomRequestModel";
import { RoomLoader } from "../../app/room/core/exchange/RoomLoader";
import { startExchange } from "../../app/room/core/exchange/startExchange";
import { switchCamera, switchMic } from "../../app/room/core/ownDevices";
import { RoomMedia } from "../../app/room/core/RoomMedia";
import { CommonDataModel } from "../../app/room/core/state/CommonDataModel";
import { createHost } from "../../host/createHost";
import { enterAsGuest } from "../support/enterAsGuest";

connectHost(createHost());
await PortixSonari.createEngine({ appId: KVConfig.getAppID(), area: KVConfig.getSonariSceneId() });

let room: CommonDataModel;
const left: string[] = [];

/** The state of a room, with the real service and no views. */
const roomState = {
  async enter(uid: string, token: string, meetingId: string): Promise<void> {
    const facts = await enterAsGuest(uid, token, meetingId);
    room = new CommonDataModel({ ...facts, nick: `Guest ${uid}` });
    startExchange(room, new RoomLoader(room), {
      onMeetingEnd: () => left.push("end"),
      onKickOff: (reason) => left.push(reason),
      leaveAndTell: (reason) => left.push(reason),
      onRoleChanged() {},
    });
    const media = new RoomMedia(room, { onRecordScreen: () => {} });
    media.register();
    await media.joinRoom({ token, roomName: facts.channelId, uid });
    switchMic(room, false);
    switchCamera(room, false);
  },

  /** Sends a request to the server as this user. */
  async ask(name: keyof typeof RoomRequestModel, wish: object): Promise<number | undefined> {
    const ask = RoomRequestModel[name] as (wish: object) => Promise<{ rescode: number } | undefined>;
    return (await ask({ meetingId: room.meetingId, ...wish }))?.rescode;
  },

  /** What this page knows of all members. All pages of a meeting must have the same value. */
  known() {
    const members = room.members.onlineList.map(({ userId, userName, authority, isHost, isAudioOff, isVideoOff }) => {
      return { userId, userName, authority, isHost, isAudioOff, isVideoOff };
    });
    return {
      members: members.sort((a, b) => Number(a.userId) - Number(b.userId)),
      videos: room.rights.isVideoControl ? room.video.videoList.map(({ userId }) => userId) : [],
      asking: room.requests.requestingList.map(({ userId }) => userId),
      isLocked: room.roomIsLock,
    };
  },

  /** Why the user has left the meeting, if he has. */
  left,
};

declare global {
  interface Window {
    roomState: typeof roomState;
  }
}
window.roomState = roomState;
