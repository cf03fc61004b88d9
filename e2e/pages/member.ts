import { connectHost, eventChannel, methodChannel, openView } from "../../app/platform/channels/channels";
import { createHost } from "../../host/createHost";
import type { ValueMap } from "../../protocol/values";

/**
 * Somebody in a meeting, with the real host behind him and no app: tests do here what the app would do. Pictures are
 * told apart by their colour.
 */
connectHost(createHost());

type Colour = "red" | "green" | "blue";

const sonari = methodChannel("portixsonari");
const heard: { name: string; data: ValueMap; at: number }[] = [];
const frames: { colour: Colour; at: number; left: number; top: number }[] = [];

eventChannel("portixsonari_event_channel").listen(null, (event) => {
  const { broadcastName, broadcastData } = event as { broadcastName: string; broadcastData: ValueMap };
  heard.push({ name: broadcastName, data: broadcastData, at: performance.now() });
});

const member = {
  /** Every event of the media engine, and every frame that was to be seen. */
  heard,
  frames,
  call: (method: string, args: ValueMap = {}) => sonari.invoke(method, args),

  /** Takes a guest's seat in a meeting. */
  async sit(uid: string, token: string, room: string): Promise<void> {
    await methodChannel("portix_acctra").invoke("anonymousLogin", { uid: Number(uid), token });
    const chat = methodChannel("portix_chatto");
    await chat.invoke("open", { uid: Number(uid), region: "", tags: [], token });
    const answer = await chat.invoke("joinChatRoom", { chatRoomId: Number(room), extra: {} });
    if ((answer as ValueMap).success !== true) throw new Error(`No seat: ${JSON.stringify(answer)}`);
  },

  /** A view of the engine at this height of the page, 400 by 300. */
  openView(top: number): Promise<number> {
    const box = document.createElement("div");
    Object.assign(box.style, { position: "absolute", top: `${top}px`, width: "400px", height: "300px" });
    document.body.append(box);
    return new Promise((resolve) => openView({ type: "SonariRenderView", box, params: {} }, resolve));
  },

  /** Shows these members in the quarters of a view, as a page of the app's grid does. One may fill it instead. */
  show(viewId: number, uids: string[], fullScreen = -1): void {
    const videoPositions = [0, 1, 2, 3].map((index) => {
      const place = { x: (index % 2) * 200, y: Math.floor(index / 2) * 150, index };
      if (fullScreen < 0) return { ...place, width: 200, height: 150 };
      return index === fullScreen ? { x: 0, y: 0, index, width: 400, height: 300 } : { ...place, width: 0, height: 0 };
    });
    void sonari.invoke("setMultiVideoViewLayout", { videoPositions, bgImageName: "", viewIndex: 0, viewId });
    uids.forEach((uid, seatIndex) => {
      void sonari.invoke("setRemoteVideoCanvas", { uid, viewId, renderMode: 2, seatIndex });
      void sonari.invoke("stopRemoteVideoStream", { uid, stopped: false });
    });
  },
};

const canvas = document.createElement("canvas");
const context = canvas.getContext("2d", { willReadFrequently: true });
const watched = new WeakSet<HTMLVideoElement>();

function watch(video: HTMLVideoElement): void {
  video.requestVideoFrameCallback((at) => {
    context?.drawImage(video, video.videoWidth / 2, video.videoHeight / 2, 1, 1, 0, 0, 1, 1);
    const [red = 0, green = 0, blue = 0] = context?.getImageData(0, 0, 1, 1).data ?? [];
    const colour = red > Math.max(green, blue) ? "red" : green > blue ? "green" : "blue";
    const { left, top } = video.getBoundingClientRect();
    if (getComputedStyle(video).visibility === "visible") frames.push({ colour, at, left, top });
    watch(video);
  });
}

setInterval(() => {
  for (const video of document.querySelectorAll("video")) {
    if (!watched.has(video)) watch(video);
    watched.add(video);
  }
}, 20);

declare global {
  interface Window {
    member: typeof member;
  }
}

window.member = member;
