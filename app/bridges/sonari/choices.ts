/** The engine's options. Only those that this app uses are listed. */

export enum RtcRoomConfig {
  CONFERRENCE = 5,
}

export enum RtcConfig {
  NORMAL = 1,
}

export enum RtcAudioConfig {
  SPEECH_STANDARD = 1,
}

export enum RtcCommuteMode {
  HIGH = 1,
}

export enum RtcScenarioMode {
  DEFAULT = 0,
}

export enum RtcRemotePlayType {
  MULTI = 1,
}

/** How a video fills its cell: whole, with bars, or cut to the cell's shape. */
export enum VideoRenderMode {
  ASPECT_FIT = 1,
  CLIP_TO_BOUNDS = 2,
}

/** `NO_MIRROR` shows the user his picture as in a mirror, `BOTH_NO_MIRROR` as others see it. */
export enum VideoMirrorMode {
  NO_MIRROR = 0,
  BOTH_NO_MIRROR = 2,
}

export enum VideoCaptureOrientation {
  PORTRAIT = 0,
  LANDSCAPE = 1,
}

export enum PublishVideoMode {
  NORMAL = 1,
  HIGHQULITY = 2,
  SUPERQULITY = 3,
}

export enum PublishPlayType {
  MULTI_INTERACT = 3,
}

export enum SonariBeautyLookUpTable {
  BASE = 0,
}
