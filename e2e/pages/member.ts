import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { connectHost, eventChannel, methodChannel, openView } from "../../app/platform/channels/channels";
import { createHost } from "../../host/createHost";
import { MeetingService } from "../../protocol/catalogue";
import type { ValueMap } from "../../protocol/values";

/**
 * A member of a meeting with the real host and no app: tests do here what the app would do. Videos are identified by
 * their colour.
 */
const peers: RTCPeerConnection[] = [];
window.RTCPeerConnection = class extends RTCPeerConnection {
  constructor(configuration?: RTCConfiguration) {
    super(configuration);
    peers.push(this);
  }
};
const tracks: MediaStreamTrack[] = [];
for (const method of ["getUserMedia", "getDisplayMedia"] as const) {
  const open = navigator.mediaDevices[method].bind(navigator.mediaDevices);
  navigator.mediaDevices[method] = async (wanted) => {
    const stream = await open(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  };
}
connectHost(createHost());

type Colour = "red" | "green" | "blue";

const heard: { name: string; data: ValueMap; at: number }[] = [];
const views: number[] = [];
const frames: { colour: Colour; at: number; left: number; top: number }[] = [];

eventChannel("portixsonari_event_channel").listen(null, (event) => {
  const { broadcastName, broadcastData } = event as { broadcastName: string; broadcastData: ValueMap };
  heard.push({ name: broadcastName, data: broadcastData, at: performance.now() });
});

/** Shows the last chat line exactly as received. */
const said = document.createElement("output");
document.body.append(said);
eventChannel("portix_chatto_event").listen(null, (event) => {
  const { methodName, broadcastData } = event as ValueMap;
  if (methodName === "afterReceivingMessage") said.textContent = JSON.stringify(broadcastData);
});

const member = {
  /** Every event of the media engine. */
  heard,
  /** Every visible frame since `watchFrames`. */
  frames,
  /** Every connection that the engine ever made. */
  peers,
  /** Every track that a device ever returned. */
  tracks,
  call: (method: string, args: ValueMap = {}, channel = "portixsonari") => methodChannel(channel).invoke(method, args),

  watchFrames(): void {
    setInterval(() => {
      for (const video of document.querySelectorAll("video")) {
        if (!watched.has(video)) watch(video);
        watched.add(video);
      }
    }, 20);
  },

  /** Joins a meeting as a guest. */
  async sit(uid: string, token: string, room: string): Promise<void> {
    await methodChannel("portix_acctra").invoke("anonymousLogin", { uid: Number(uid), token });
    const chat = methodChannel("portix_chatto");
    await chat.invoke("open", { uid: Number(uid), region: "", tags: [], token });
    const answer = await chat.invoke("joinChatRoom", { chatRoomId: Number(room), extra: {} });
    if ((answer as ValueMap).success !== true) throw new Error(`No seat: ${JSON.stringify(answer)}`);
  },

  /** Tells the meeting that the user has started or stopped sharing his screen. */
  async announceShare(meetingid: string, uid: string, on: boolean): Promise<void> {
    const share = { uid, meetingid, operType: on ? 0 : 1, MemberFStatus: 4 };
    await ask(MeetingService.vmtgMtgmgrUpdateMeetingShareStatus, share);
  },

  /** As host: turns off a member's camera and microphone. Without an app his page continues to send. */
  async takeDevices(meetingid: string, uid: string, member: string): Promise<void> {
    await ask(MeetingService.vmtgMtgmgrUpdateMeetingMemberMedia, { uid, meetingid, member, MemberFAuthority: 0 });
  },

  /** Adds the iPhone's invisible share button to the page. Resolves when it is pressed. */
  async pickScreen(): Promise<void> {
    await openBox("ReplayPickerViewType", 0);
    const pressed = new Promise<void>((resolve) => methodChannel("portixsonari").onCall(() => resolve()));
    document.querySelector("button")?.click();
    await pressed;
  },

  /** The longest time without a new frame of this colour after `since`. */
  longestGap(colour: Colour, since: number): number {
    const drawn = frames.filter((frame) => frame.colour === colour && frame.at > since).map(({ at }) => at);
    return Math.max(...[...drawn, performance.now()].map((at, index) => at - (drawn[index - 1] ?? since)));
  },

  /** What the statistics have counted so far for all received videos together. */
  async received(counter: "bytesReceived" | "framesDecoded"): Promise<number> {
    const reports = await Promise.all(peers.map((peer) => peer.getStats()));
    const entries = reports.flatMap((report) => [...report.values()]);
    const pictures = entries.filter(({ type, kind }) => type === "inbound-rtp" && kind === "video");
    return pictures.reduce((sum, picture) => sum + picture[counter], 0);
  },

  /** Measures the first received voice. Returns the levels of its pauses and of its speech, in decibels. */
  async levels(seconds: number): Promise<{ pause: number; speech: number }> {
    const tracks = peers.flatMap((peer) => peer.getReceivers()).map(({ track }) => track);
    const context = new AudioContext();
    // Long readings: the maximum of short ones depends on their position within a syllable.
    const meter = new AnalyserNode(context, { fftSize: 32_768 });
    const voice = new MediaStream(tracks.filter(({ kind }) => kind === "audio").slice(0, 1));
    context.createMediaStreamSource(voice).connect(meter);
    const samples = new Float32Array(meter.fftSize);
    const found: number[] = [];
    for (let reading = 0; reading < seconds * 20; reading += 1) {
      await new Promise((resolve) => setTimeout(resolve, 50));
      meter.getFloatTimeDomainData(samples);
      found.push(10 * Math.log10(samples.reduce((sum, sample) => sum + sample * sample, 1e-9) / samples.length));
    }
    await context.close();
    found.sort((a, b) => a - b);
    const at = (share: number) => found[Math.floor(share * found.length)] ?? 0;
    return { pause: at(0.2), speech: at(0.99) };
  },

  /** A member's volumes in the last reports. */
  volumesOf(uid: string, reports = 4): unknown[] {
    const lists = heard.filter(({ name }) => name === "onPlayVolumeIndication").slice(-reports);
    return lists.map(({ data }) => (data.speakers as ValueMap[]).find((speaker) => speaker.uid === uid)?.volume);
  },

  /** Shows members as the app's grid does: each page in its own view with four cells. One cell may fill its view. */
  async show(pages: readonly (readonly string[])[], fullScreen?: number): Promise<void> {
    while (views.length < pages.length) views.push(await openBox("SonariRenderView", 300 * views.length));
    const videoPositions = [0, 1, 2, 3].map((index) => {
      const [column, row] = [index % 2, Math.floor(index / 2)];
      if (fullScreen === undefined) return { x: 200 * column, y: 150 * row, width: 200, height: 150, index };
      const [width, height] = index === fullScreen ? [400, 300] : [0, 0];
      return { x: 0, y: 0, width, height, index };
    });
    for (const [viewIndex, viewId] of views.entries()) {
      const layout = { videoPositions, bgImageName: "", viewIndex, viewId };
      void member.call("setMultiVideoViewLayout", pages[viewIndex] ? layout : { ...layout, videoPositions: [] });
      for (const [seatIndex, uid] of (pages[viewIndex] ?? []).entries()) {
        void member.call("setRemoteVideoCanvas", { uid, viewId, renderMode: 2, seatIndex });
      }
    }
  },
};

async function ask<Request extends DescMessage>(
  { name, request }: { name: string; request: Request },
  fields: MessageInitShape<Request>,
): Promise<void> {
  const call = { mFunctionName: name, mRequestData: toBinary(request, create(request, fields)) };
  await methodChannel("portix_service").invoke("sendRequestWithParameters", call);
}

function openBox(type: string, top: number): Promise<number> {
  const box = document.createElement("div");
  Object.assign(box.style, { position: "absolute", top: `${top}px`, width: "400px", height: "300px" });
  document.body.append(box);
  return new Promise((resolve) => openView({ type, box, params: {} }, resolve));
}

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

declare global {
  interface Window {
    member: typeof member;
  }
}

window.member = member;
