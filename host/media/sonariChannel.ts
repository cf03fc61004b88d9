import type { Value, ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";
import type { MediaEngine } from "./MediaEngine";
import type { ScreenPicker } from "./ScreenPicker";

type Operation = (args: ValueMap) => unknown;

/** The operations that the app calls on "portixsonari". */
export function sonariChannel(engine: MediaEngine, picker: ScreenPicker): ChannelSide {
  const { camera, microphone, sounds, videos, reports, screen } = engine;
  /** Browsers do this themselves. */
  const nothing: Operation = () => {};
  /** A late call from a meeting that has ended must not open the devices again. */
  const inRoom = (open: () => Promise<boolean>) => engine.isInRoom && open();
  return answerEach({
    createEngine: nothing,
    setLogFilePath: nothing,
    setRoomMode: nothing,
    setMediaMode: nothing,
    setAudioConfig: nothing,
    setRemotePlayType: nothing,
    setVideoCaptureOrientation: nothing,

    joinRoom: ({ uid, roomName, token }) => engine.join(String(uid), String(roomName), String(token)),
    leaveRoom: () => engine.leave(),

    setAudioVolumeIndication: ({ interval }) => reports.tellVolumes(Number(interval)),
    enableCaptureVolumeIndication: ({ interval }) => reports.tellOwnVolume(Number(interval)),

    // A missing camera is no error here: there is just no preview.
    startVideoPreview: async () => void (await inRoom(() => camera.use("preview"))),
    stopVideoPreview: () => camera.stop("preview"),
    stopLocalVideoStream: ({ stopped }) =>
      stopped === true ? camera.stop("sending") : inRoom(() => camera.use("sending")),
    switchFrontCamera: ({ bFront }) => camera.face(bFront === true),
    setLocalVideoMirrorMode: ({ mode }) => engine.mirror(mode === 0),
    setVideoEncoderConfig: ({ mode }) => engine.limitPicture(Number(mode)),
    enableBeauty: ({ enable }) => camera.beautify(enable === true),

    stopLocalAudioStream: ({ stopped }) => (stopped === true ? microphone.mute() : inRoom(() => microphone.send())),
    switchAudioDenoise: ({ enable }) => microphone.reduceNoise({ wanted: enable === true }),
    setAudioDenoiseMaskValue: ({ value }) => microphone.reduceNoise({ strength: Number(value) }),

    stopRemoteAudioStream: ({ uid, stopped }) => sounds.mute(String(uid), stopped === true),
    stopAllRemoteAudioStreams: ({ stopped }) => sounds.muteAll(stopped === true),
    stopRemoteVideoStream: ({ uid, stopped }) => videos.pause(String(uid), stopped === true),
    stopAllRemoteVideoStreams: ({ stopped }) => videos.pauseAll(stopped === true),

    setLocalVideoCanvas: ({ viewId, renderMode }) =>
      videos.bindOwn({ viewId: Number(viewId), renderMode: Number(renderMode) }),
    unbindLocalVideoCanvas: () => videos.bindOwn(undefined),
    setRemoteVideoCanvas: ({ uid, viewId, seatIndex, renderMode }) =>
      videos.bind(String(uid), Number(viewId), Number(seatIndex ?? 0), Number(renderMode)),
    setRemoteCanvasScaleMode: ({ uid, mode }) => videos.setRenderMode(String(uid), Number(mode)),
    setMultiVideoViewLayout: ({ viewId, videoPositions }) =>
      videos.setLayout(Number(viewId), Array.isArray(videoPositions) ? videoPositions : []),
    removeNativeView: ({ viewId }) => videos.removeView(Number(viewId)),

    chooseScreen: () => screen.choose(),
    recordScreen: ({ isStop, uid, token }) =>
      isStop === true ? screen.stop() : screen.publish(String(uid), String(token)),
    setUploadConfig: ({ key, value }) => picker.write(String(key), String(value ?? "")),
  });
}

/**
 * Returns 0 on success, and -1 if the operation failed or had no effect. `joinRoom` and `chooseScreen` return their own
 * codes.
 */
function answerEach(operations: Record<string, Operation>): ChannelSide {
  const answering =
    (name: string, operation: Operation) =>
    async (args: ValueMap): Promise<Value> => {
      try {
        const outcome = await operation(args);
        return typeof outcome === "number" ? outcome : outcome === false ? -1 : 0;
      } catch (error) {
        console.error(`The media engine failed in "${name}":`, error);
        return -1;
      }
    };
  return Object.fromEntries(Object.entries(operations).map(([name, operation]) => [name, answering(name, operation)]));
}
