/*
 * Offers the engine's operations as typed async calls on one channel and hands its events to the
 * handlers that were added. `bridge` turns each row of the table into a function that converts the
 * arguments, writes the log line if there is one, and reads the reply. Events take the other way:
 * `createEngine` subscribes, `hearEvents` takes the name and data out of each event, and `passOn`
 * converts the data with `sonariEvents` and tells the handlers. A result code other than 0 still
 * resolves, while a reply that `asNumber` cannot read rejects, so callers have to expect both.
 */
import { bridge } from "../wire/bridge";
import { hearEvents, passOn } from "../wire/hearEvents";
import { flag, member, number, optional, text } from "../wire/kinds";
import { Listeners } from "../wire/Listeners";
import { asNumber, ignored, noAnswer } from "../wire/readers";
import {
  PublishPlayType,
  PublishVideoMode,
  RtcAudioConfig,
  RtcCommuteMode,
  RtcConfig,
  RtcRemotePlayType,
  RtcRoomConfig,
  RtcScenarioMode,
  SonariBeautyLookUpTable,
  VideoCaptureOrientation,
  VideoMirrorMode,
  VideoRenderMode,
} from "./choices";
import { type SonariEventHandler, sonariEvents } from "./SonariEventHandler";

/** One cell of the view with the other members, in logical pixels. Its `index` is a member's `seatIndex`. */
type MultiVideoViewCoordinate = { x: number; y: number; width: number; height: number; index: number };

/**
 * Sends the cell as given. The function matters for its parameter type, from which `bridge`
 * derives what the caller has to pass. In the log a cell appears as JSON: one given with x 0, y 0,
 * width 160, height 90 and index 2 reads {"x":0,"y":0,"width":160,"height":90,"index":2}.
 */
const cell = (value: MultiVideoViewCoordinate) => value;
/**
 * An empty list is still a value and not undefined, so it is sent and can clear the view.
 */
const cells = (value: readonly MultiVideoViewCoordinate[]) => value;
/**
 * Shared by both volume operations, so they take and send the same arguments. The keys are also
 * the names on the channel: renaming `soomth` here would change what the host receives, not just
 * what callers write.
 */
const volumeInterval = { interval: number, moreThanThd: number, lessThanThd: number, soomth: number };
/**
 * Each name in braces has to match a key of `volumeInterval`. A name that is not among the sent
 * arguments is written as null, so a mismatch would hide the value without an error.
 */
const volumeLine = "interval: {interval}, moreThanThd: {moreThanThd}, lessThanThd: {lessThanThd}, soomth:{soomth}";

/**
 * Marks the log lines of the operations as well as the errors of the event subscription. A log
 * line holds only the arguments that its text names, so `joinRoom` sends the token without logging
 * it.
 */
const tag = "PortixSonariVund";

/** Each answers the engine's result code: 0 is success. */
const { createEngine, ...operations } = bridge(
  { channel: "portixsonari", tag },
  {
    createEngine: {
      args: { appId: text, area: number, is64bitUid: (value = true) => value },
      reply: ignored,
      log: "createEngine appid : {appId}, area: {area}, is64bitUid: {is64bitUid}",
    },
    setLogFilePath: { args: { path: text }, reply: asNumber, log: "setLogFilePath path: {path}" },

    joinRoom: {
      args: { token: text, roomName: text, uid: text },
      reply: asNumber,
      log: "joinRoom , roomName: {roomName}, uid:{uid}",
    },
    leaveRoom: { reply: asNumber, log: "leaveRoom" },
    setRoomMode: { args: { roomConfig: member({ RtcRoomConfig }) }, reply: asNumber, log: "setRoomMode {roomConfig}" },
    setMediaMode: { args: { rtcConfig: member({ RtcConfig }) }, reply: asNumber, log: "setMediaMode: {rtcConfig}" },
    setAudioConfig: {
      args: {
        config: member({ RtcAudioConfig }),
        commutMode: member({ RtcCommuteMode }),
        scenarioMode: member({ RtcScenarioMode }),
      },
      reply: asNumber,
      log: "setAudioConfig config: {config}, commutMode: {commutMode}, scenarioMode: {scenarioMode}",
    },
    setRemotePlayType: {
      args: { remotePlayType: member({ RtcRemotePlayType }) },
      reply: asNumber,
      log: "setRemotePlayType: {remotePlayType}",
    },
    /** How often the other members' volumes are reported, in milliseconds. */
    setAudioVolumeIndication: { args: volumeInterval, reply: asNumber, log: `setAudioVolumeIndication ${volumeLine}` },
    /** How often the user's own volume is reported. */
    enableCaptureVolumeIndication: {
      args: volumeInterval,
      reply: asNumber,
      log: `enableCaptureVolumeIndication ${volumeLine}`,
    },

    startVideoPreview: { reply: asNumber },
    stopVideoPreview: { reply: asNumber },
    stopLocalVideoStream: { args: { stopped: flag }, reply: asNumber, log: "stopLocalVideoStream stopped:{stopped}" },
    stopLocalAudioStream: { args: { stopped: flag }, reply: asNumber, log: "stopLocalAudioStream stopped: {stopped}" },
    stopRemoteVideoStream: {
      args: { uid: text, stopped: flag },
      reply: asNumber,
      log: "stopRemoteVideoStream uid: {uid}, stopped:{stopped}",
    },
    stopRemoteAudioStream: {
      args: { uid: text, stopped: flag },
      reply: asNumber,
      log: "stopRemoteAudioStream uid: {uid}, stopped: {stopped}",
    },
    stopAllRemoteVideoStreams: {
      args: { stopped: flag },
      reply: asNumber,
      log: "stopAllRemoteVideoStream stopped:{stopped}",
    },
    stopAllRemoteAudioStreams: {
      args: { stopped: flag },
      reply: asNumber,
      log: "stopAllRemoteAudioStreams stopped: {stopped}",
    },

    setLocalVideoCanvas: {
      args: { uid: text, viewId: number, renderMode: member({ VideoRenderMode }) },
      reply: asNumber,
      log: "setLocalVideoCanvas uid: {uid}, viewId: {viewId}, videoRenderMode: {renderMode}",
    },
    unbindLocalVideoCanvas: { args: { uid: text }, reply: asNumber },
    /** Shows a member in the cell `seatIndex` of the view `viewId`. */
    setRemoteVideoCanvas: {
      args: { uid: text, viewId: number, renderMode: member({ VideoRenderMode }), seatIndex: number },
      reply: asNumber,
      log: "setRemoteVideoCanvas uid: {uid}, viewId: {viewId}, videoRenderMode: {renderMode}, seatIndex: {seatIndex}",
    },
    setRemoteCanvasScaleMode: {
      args: { uid: text, mode: member({ VideoRenderMode }) },
      reply: asNumber,
      log: "setRemoteCanvasScaleMode uid:{uid}, mode: {mode}",
    },
    /** Replaces all cells of the view. An empty list clears it. */
    setMultiVideoViewLayout: {
      args: {
        videoPositions: cells,
        bgCoodinate: optional(cell),
        // A name that is left out becomes the default and is still sent. `bgCoodinate`,
        // `viewIndex` and `viewId` differ: when undefined, they are missing from the message.
        bgImageName: (name = "") => name,
        viewIndex: optional(number),
        viewId: optional(number),
      },
      reply: asNumber,
      log: "setMultiVideoViewLayout videoPositions: {videoPositions} bgCoodinate: {bgCoodinate} bgImageName:{bgImageName} viewId: {viewId}, viewIndex: {viewIndex}",
    },
    /** Frees a view with all that is bound to it. */
    removeNativeView: { args: { viewId: number }, reply: noAnswer, log: "removeNativeView viewId: {viewId}" },

    switchFrontCamera: { args: { bFront: flag }, reply: asNumber, log: "switchFrontCamera  bFront: {bFront}" },
    setLocalVideoMirrorMode: {
      args: { mode: member({ VideoMirrorMode }) },
      reply: asNumber,
      log: "setLocalVideoMirrorMode mode: {mode}",
    },
    setVideoCaptureOrientation: {
      args: { orientation: member({ VideoCaptureOrientation }) },
      reply: asNumber,
      log: "setVideoCaptureOrientation orientation: {orientation}",
    },
    setVideoEncoderConfig: {
      args: { mode: member({ PublishVideoMode }), playType: member({ PublishPlayType }) },
      reply: asNumber,
      log: "setVideoEncoderConfig videoMode: {mode}, publishPlayType: {playType}",
    },
    enableBeauty: {
      args: { enable: flag, style: member({ SonariBeautyLookUpTable }) },
      reply: asNumber,
      log: "enableBeauty enable: {enable}",
    },
    switchAudioDenoise: { args: { enable: flag }, reply: asNumber, log: "switchAudioDenoise enable: {enable}" },
    /** From 0, the raw sound, to 1. */
    setAudioDenoiseMaskValue: {
      args: { value: number },
      reply: asNumber,
      log: "setAudioDenoiseMaskValue value: {value}",
    },
  },
);

/**
 * One list for the whole module. Handlers can be added before `createEngine`, and have to be if
 * they need the first events: `passOn` drops an event while the list is empty and does not keep it
 * for later.
 */
const handlers = new Listeners<SonariEventHandler>();

/** The engine for audio and video, its media room and its events. */
export const PortixSonari = {
  ...operations,

  /** Call this once, before anything else: it starts the events. */
  createEngine(given: Parameters<typeof createEngine>[0]): Promise<void> {
    // Subscribes before the engine is asked to start, so that listening is already requested when
    // the first event can come. Each call subscribes anew, which is why one call is the rule.
    hearEvents({ events: "portixsonari_event_channel", tag }, (name, data) =>
      passOn(name, data, sonariEvents, handlers),
    );
    // This is the bridge's function, taken out of the table above, and not this method, so it does
    // not call itself.
    return createEngine(given);
  },

  addEventHandler: (handler: SonariEventHandler) => handlers.add(handler),
  // Finds the handler by identity, so pass the same object that was added. A copy with the same
  // methods removes nothing, and one call takes out one entry.
  removeEventHandler: (handler: SonariEventHandler) => handlers.remove(handler),
};
