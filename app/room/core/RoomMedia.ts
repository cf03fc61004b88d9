import {
  RtcAudioConfig,
  RtcCommuteMode,
  RtcConfig,
  RtcRemotePlayType,
  RtcRoomConfig,
  RtcScenarioMode,
} from "../../bridges/sonari/choices";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import {
  ConnectionStatus,
  type RtcAudioVolumeInfo,
  RtcNetworkQuality,
  type RtcSdkAuthResult,
  type RtcUserOfflineReason,
  type SonariEventHandler,
  type VideoSize,
} from "../../bridges/sonari/SonariEventHandler";
import { KVAIUtils } from "../../core/KVAIUtils";
import { KVToast } from "../../core/KVToast";
import { KVLogger, printCostTime, unawaited } from "../../core/log/KVLogger";
import { stopScreenRecord } from "../../core/phone/stopScreenRecord";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { getLocale } from "../../core/texts/KVLocale";
import { publishCamera, publishMic, switchCamera, switchMic } from "./ownDevices";
import type { RoomSharing } from "./sharing/RoomSharing";
import type { CommonDataModel } from "./state/CommonDataModel";

const tag = "RoomMedia";

/** How often the engine reports who speaks, in milliseconds. */
const volumeInterval = 500;

/** The media of one room: joining, leaving, what is sent, and the engine's events. It does not depend on the mode. */
export class RoomMedia implements SonariEventHandler {
  /** When the media room was joined, by `performance.now()`. */
  private joinedAt: number | undefined;

  constructor(
    private readonly dataModel: CommonDataModel,
    private readonly sharing: Pick<RoomSharing, "onRecordScreen">,
  ) {}

  register(): void {
    PortixSonari.addEventHandler(this);
  }

  unregister(): void {
    PortixSonari.removeEventHandler(this);
  }

  /** Prepares the engine for a meeting. */
  setConfig(): void {
    const volumes = { interval: volumeInterval, moreThanThd: 0, lessThanThd: 0, soomth: 0 };
    startEach(
      PortixSonari.setAudioVolumeIndication(volumes),
      PortixSonari.enableCaptureVolumeIndication(volumes),
      PortixSonari.setRoomMode({ roomConfig: RtcRoomConfig.CONFERRENCE }),
      PortixSonari.setMediaMode({ rtcConfig: RtcConfig.NORMAL }),
      PortixSonari.setAudioConfig({
        config: RtcAudioConfig.SPEECH_STANDARD,
        commutMode: RtcCommuteMode.HIGH,
        scenarioMode: RtcScenarioMode.DEFAULT,
      }),
      PortixSonari.setRemotePlayType({ remotePlayType: RtcRemotePlayType.MULTI }),
    );
  }

  /** Returns the engine's code: 0 means success. */
  async joinRoom(given: { token: string; roomName: string; uid: string }): Promise<number> {
    const code = await PortixSonari.joinRoom(given);
    KVLogger.logInfo(`joinRoom method call: ${code}`, tag);
    return code;
  }

  /**
   * Starts or stops sending the user's sound and picture, as his devices are set. Ignored until the media room is
   * joined.
   */
  pushLocalStream(): void {
    const { dataModel } = this;
    if (!dataModel.hasJoinedMedia) return;
    startEach(publishMic(dataModel));
    if (!dataModel.isCameraAlertShowing) startEach(publishCamera(dataModel));
  }

  /** Can be called at any time, even while joining. Each step runs, even if an earlier one fails. */
  leaveRoom(): void {
    stopScreenRecord();
    startEach(
      PortixSonari.leaveRoom(),
      PortixSonari.stopVideoPreview(),
      // The next meeting starts with the front camera and with everybody's sound on.
      PortixSonari.switchFrontCamera({ bFront: true }),
      PortixSonari.stopAllRemoteAudioStreams({ stopped: false }),
    );
    KVAIUtils.setAIDenoiseSwitch(false);
    if (!this.dataModel.hasJoinedMedia) KVLogger.logInfo("did not join sonari and pop to root", tag);
    this.dataModel.change({ hasJoinedMedia: false });
  }

  onJoinRoomSuccess(uid: string, roomName: string): void {
    KVLogger.logInfo(`onJoinRoomSuccess: ${uid}, roomName: ${roomName}`, tag);
    this.joinedAt = performance.now();
    this.dataModel.change({ hasJoinedMedia: true });
    this.pushLocalStream();
  }

  onLeaveRoomWithStats(): void {
    KVLogger.logInfo("onLeaveRoomWithStats", tag);
  }

  onSdkAuthResult(result: RtcSdkAuthResult | undefined): void {
    KVLogger.logInfo(`onSdkAuthResult, ${result}`, tag);
    KVMetricsReporter.reportSonariError(result);
  }

  onBizAuthResult(bPublish: boolean, result: number): void {
    KVLogger.logInfo(`onBizAuthResult__ bPublish:${bPublish}, result: ${result}`, tag);
    KVMetricsReporter.reportSonariError(result);
  }

  onConnectionStatus(status: ConnectionStatus | undefined): void {
    KVLogger.logInfo(`onConnectionStatus status: ${status}`, tag);
    this.dataModel.change({ isJoining: status !== ConnectionStatus.CONNECTED });
    if (status === ConnectionStatus.DISCONNECTED) KVMetricsReporter.reportSonariConnectLost();
  }

  /** Sending is judged more strictly than receiving: a member's poor upload affects everybody else. */
  onNetworkQuality(
    uid: string,
    { txQuality, rxQuality }: { txQuality: RtcNetworkQuality; rxQuality: RtcNetworkQuality },
  ): void {
    const isPoor = rxQuality >= RtcNetworkQuality.VBAD || txQuality >= RtcNetworkQuality.BAD;
    const { members, self } = this.dataModel;
    if (uid === "0") this.dataModel.change({ isLineDown: rxQuality === RtcNetworkQuality.DOWN });
    members.setUserNetworkStatus(uid === "0" ? self.userId : uid, isPoor ? 0 : 1);
  }

  onNetworkTypeChanged(type: number): void {
    KVLogger.logInfo(`onNetworkTypeChanged type: ${type}`, tag);
  }

  /** Only logged: the list of members comes from the chat room. */
  onUserJoined(uid: string): void {
    KVLogger.logInfo(`onUserJoined: ${uid}`, tag);
  }

  onUserOffline(uid: string, reason: RtcUserOfflineReason | undefined): void {
    KVLogger.logInfo(`onUserOffline uid: ${uid}, reason: ${reason}`, tag);
  }

  onRemoteAudioStopped(uid: string, stopped: boolean): void {
    KVLogger.logInfo(`onRemoteAudioStopped uid: ${uid}, stopped: ${stopped}`, tag);
    this.dataModel.members.setUserAudioStop(uid, stopped);
  }

  onRemoteVideoStopped(uid: string, stopped: boolean): void {
    KVLogger.logInfo(`onRemoteVideoStopped uid: ${uid}, stopped: ${stopped}`, tag);
    if (this.joinedAt !== undefined) printCostTime(this.joinedAt, `onRemoteVideoStopped : uid: ${uid}`);
    this.dataModel.members.setUserVideoStop(uid, stopped);
  }

  onRemoteVideoPlay(uid: string, { width, height }: VideoSize): void {
    KVLogger.logInfo(`onRemoteVideoPlay: ${uid}, size: ${width} x ${height}`, tag);
    this.dataModel.members.setUserVideoPlay(uid);
  }

  onVideoSizeChangedOfUid(uid: string, size: VideoSize, rotation: number): void {
    const { width, height } = size;
    KVLogger.logInfo(`onVideoSizeChangedOfUid: ${uid}, size: ${width} x ${height}, rotation: ${rotation}`, tag);
    this.dataModel.members.setUserVideoSize(uid, size);
  }

  onLocalDeviceLost(isAudio: boolean): void {
    (isAudio ? switchMic : switchCamera)(this.dataModel, true);
    KVToast.show(getLocale(isAudio ? "Setting_micro" : "Setting_camera"));
  }

  onRemoteAudioHeldBack(isSoundHeldBack: boolean): void {
    this.dataModel.change({ isSoundHeldBack });
  }

  onRemoteVideoHeldBack(isHeldBack: boolean): void {
    KVLogger.logInfo(`onRemoteVideoHeldBack: ${isHeldBack}`, tag);
    this.dataModel.members.holdBackVideos(isHeldBack);
  }

  onRecordScreen(success: boolean): void {
    KVLogger.logInfo(`onRecordScreen:${success}`, tag);
    this.sharing.onRecordScreen(success);
  }

  onPlayVolumeIndication(speakers: readonly RtcAudioVolumeInfo[]): void {
    this.dataModel.members.setVolume(speakers);
  }

  onCaptureVolumeIndication(_totalVolume: number, _cpt: number, volume: number): void {
    this.dataModel.members.setVolume([{ uid: this.dataModel.self.userId, volume }]);
  }
}

/** Does not wait for the engine. A step that fails is logged, and the others still run. */
function startEach(...steps: Promise<unknown>[]): void {
  for (const step of steps) unawaited(step, tag);
}
