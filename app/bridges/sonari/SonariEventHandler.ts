/*
 * Turns the raw data of the engine's events into typed arguments for handlers. `passOn` looks up
 * the event's name in `sonariEvents`, lets the reader found there convert the data map into an
 * argument list, and calls the method of the same name on the handlers. An event's name therefore
 * links what the host sends, the key in the table and the handler's method, and has to be the same
 * in all three. The conversion runs once per event, not once per handler.
 */
import { isValueMap, type Value, type ValueMap } from "../../../protocol/values";
import type { EventReaders } from "../wire/hearEvents";
import { asFlag, asList, asNumber, asText, memberOf } from "../wire/readers";

export enum RtcSdkAuthResult {
  SUCCUSS = 0,
  SERVER_INTERNAL = 10000,
  NO_TOKEN = 10001,
  TOKEN_ERR = 10002,
  ERR_APPID = 10003,
  ERR_UID = 10004,
  TOKEN_EXPIRE = 10005,
  NO_APP = 10006,
  TOKEN_WILL_EXPIRE = 10007,
  ERR_BAND = 10008,
}

/**
 * The codes have a gap: 1 becomes `DROPPED` and 3 becomes `BECOME_AUDIENCE`, while 2 is no member
 * and reaches the handler as undefined.
 */
export enum RtcUserOfflineReason {
  QUIT = 0,
  DROPPED = 1,
  BECOME_AUDIENCE = 3,
}

export enum RtcNetworkQuality {
  UNKNOWN = 0,
  EXCELLENT = 1,
  GOOD = 2,
  POOR = 3,
  BAD = 4,
  VBAD = 5,
  DOWN = 6,
}

export enum ConnectionStatus {
  CONNECTING = 0,
  CONNECTED = 1,
  DISCONNECTED = 2,
}

/** How loud one speaker is, from 0 to 100. */
export interface RtcAudioVolumeInfo {
  uid: string;
  volume: number;
  pts: number;
}

export interface VideoSize {
  width: number;
  height: number;
}

/** Events of the media room. A handler has only the methods that it needs. Unknown codes are undefined. */
export interface SonariEventHandler {
  onJoinRoomSuccess?(uid: string, roomName: string): void;
  onLeaveRoomWithStats?(): void;
  onSdkAuthResult?(result: RtcSdkAuthResult | undefined): void;
  onRemoteVideoPlay?(uid: string, size: VideoSize): void;
  onFirstLocalVideoFrameSent?(): void;
  onUserJoined?(uid: string): void;
  onUserOffline?(uid: string, reason: RtcUserOfflineReason | undefined): void;
  onRemoteVideoStopped?(uid: string, stopped: boolean): void;
  onVideoSizeChangedOfUid?(uid: string, size: VideoSize, rotation: number): void;
  onNetworkTypeChanged?(type: number): void;
  onConnectionStatus?(status: ConnectionStatus | undefined): void;
  onRemoteAudioStopped?(uid: string, stopped: boolean): void;
  onNetworkQuality?(uid: string, quality: { txQuality: RtcNetworkQuality; rxQuality: RtcNetworkQuality }): void;
  /** All handlers get the same list. */
  onPlayVolumeIndication?(speakers: readonly RtcAudioVolumeInfo[], totalVolume: number): void;
  onBizAuthResult?(bPublish: boolean, result: number): void;
  onRecordScreen?(success: boolean): void;
  onCaptureVolumeIndication?(totalVolume: number, cpt: number, micVolume: number): void;
  onQualityLogFeedback?(description: string): void;
  /** The microphone or the camera in use was unplugged or forbidden, and there is no other. */
  onLocalDeviceLost?(isAudio: boolean): void;
  /** True while the phone plays no voices until the user touches the page. False when it plays them. */
  onRemoteAudioHeldBack?(isHeldBack: boolean): void;
  /** True while the user's line is too slow for any video. */
  onRemoteVideoHeldBack?(isHeldBack: boolean): void;
}

/**
 * The type asks for an entry for each method of the handler, so a new method without a reader does
 * not compile. A reader returns the arguments in the order of the method's parameters. If it
 * throws, the event is logged and no handler hears it.
 */
export const sonariEvents: EventReaders<SonariEventHandler> = {
  onJoinRoomSuccess: ({ uid, roomName }) => [asText(uid), asText(roomName)],
  onLeaveRoomWithStats: () => [],
  onSdkAuthResult: ({ result }) => [memberOf(RtcSdkAuthResult, result)],
  // Width and height lie beside `uid` in the data, not in a map of their own, so `videoSize` gets
  // the whole data. A uid of "7" with width 640 and height 360 becomes "7" and { width: 640,
  // height: 360 }.
  onRemoteVideoPlay: (data) => [asText(data.uid), videoSize(data)],
  onFirstLocalVideoFrameSent: () => [],
  onUserJoined: ({ uid }) => [asText(uid)],
  onUserOffline: ({ uid, reason }) => [asText(uid), memberOf(RtcUserOfflineReason, reason)],
  onRemoteVideoStopped: ({ uid, stopped }) => [asText(uid), asFlag(stopped)],
  onVideoSizeChangedOfUid: (data) => [asText(data.uid), videoSize(data), asNumber(data.rotation)],
  onNetworkTypeChanged: ({ type }) => [asNumber(type)],
  // The status comes under the key `type`, not `status`.
  onConnectionStatus: ({ type }) => [memberOf(ConnectionStatus, type)],
  onRemoteAudioStopped: ({ uid, stopped }) => [asText(uid), asFlag(stopped)],
  onNetworkQuality: ({ uid, txQuality, rxQuality }) => [
    asText(uid),
    { txQuality: asQuality(txQuality), rxQuality: asQuality(rxQuality) },
  ],
  onPlayVolumeIndication: ({ speakers, totalVolume }) => [asSpeakers(speakers), asNumber(totalVolume)],
  // `result` stays a plain number and is not matched against `RtcSdkAuthResult`.
  onBizAuthResult: ({ bPublish, result }) => [asFlag(bPublish), asNumber(result)],
  onRecordScreen: ({ success }) => [asFlag(success)],
  onCaptureVolumeIndication: ({ totalVolume, cpt, micVolume }) => [
    asNumber(totalVolume),
    asNumber(cpt),
    asNumber(micVolume),
  ],
  onQualityLogFeedback: ({ description }) => [asText(description)],
  onLocalDeviceLost: ({ isAudio }) => [asFlag(isAudio)],
  onRemoteAudioHeldBack: ({ isHeldBack }) => [asFlag(isHeldBack)],
  onRemoteVideoHeldBack: ({ isHeldBack }) => [asFlag(isHeldBack)],
};

function videoSize({ width, height }: ValueMap): VideoSize {
  return { width: asNumber(width), height: asNumber(height) };
}

/**
 * Handlers get a member for either direction and need no check for undefined. Code 3 stays `POOR`,
 * while 9 is no member and becomes `UNKNOWN`.
 */
function asQuality(code: Value | undefined): RtcNetworkQuality {
  return memberOf(RtcNetworkQuality, code) ?? RtcNetworkQuality.UNKNOWN;
}

/** Comes twice a second with every member of the room. */
function asSpeakers(value: Value | undefined): RtcAudioVolumeInfo[] {
  const speakers: RtcAudioVolumeInfo[] = [];
  for (const item of asList(value)) {
    // An item that is no map is skipped, and the other speakers are still reported. A field that
    // cannot be read is treated more strictly: the error leaves this loop, and the whole event is
    // dropped.
    if (!isValueMap(item)) continue;
    speakers.push({ uid: asText(item.uid), volume: asNumber(item.volume), pts: asNumber(item.pts) });
  }
  return speakers;
}
