import { reaction } from "mobx";
import { isScreenUid } from "../../../../protocol/uids";
import { PublishPlayType, PublishVideoMode } from "../../../bridges/sonari/choices";
import { PortixSonari } from "../../../bridges/sonari/PortixSonari";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import { keptLink } from "../../../session/keptLink";
import { switchCamera, switchMic } from "../ownDevices";
import type { CommonDataModel } from "../state/CommonDataModel";

const tag = "CommonDataModel";

/** What has to follow when the room's state changes, whoever changed it. The answer ends it. */
export function followState(room: CommonDataModel): () => void {
  const { self, members, userHardwareState: devices, video, meetingId } = room;

  const stops = [
    // As long as the room is open, a reload leads back into it.
    reaction(
      () => room.meetingUrl,
      (link) => {
        keptLink.meetingUrl = link;
      },
      { fireImmediately: true },
    ),
    reaction(
      () => self.hasAudioAuth,
      (hasRight) => {
        if (hasRight) return;
        devices.change({ isMicInvited: false });
        if (!devices.isMicOff) switchMic(room, true);
      },
    ),
    reaction(
      () => self.hasVideoAuth,
      (hasRight) => {
        if (hasRight) return;
        devices.change({ isCameraInvited: false });
        if (!devices.isCameraOff) switchCamera(room, true);
      },
    ),
    // Who gets the right back comes back among the others.
    reaction(
      () => {
        const { fullScreenId } = video;
        return fullScreenId && !isScreenUid(fullScreenId) && members.getUser(fullScreenId)?.hasVideoAuth === false;
      },
      (isShut) => isShut && video.setFullScreenId(undefined),
    ),
    reaction(
      () => publishVideoMode(room),
      (mode) => unawaited(PortixSonari.setVideoEncoderConfig({ mode, playType: PublishPlayType.MULTI_INTERACT }), tag),
      { fireImmediately: true },
    ),
    reaction(
      () => video.orderToTell,
      (list) => {
        if (list) unawaited(tellOrder(list), tag);
      },
    ),
  ];

  /** An order that does not arrive is told with the next one, or after the next reload. */
  async function tellOrder(list: readonly string[]): Promise<void> {
    video.told(list);
    const answer = await RoomRequestModel.updateVideoLayout({ meetingId, list });
    if (answer?.rescode !== 0) KVLogger.logError(`The video order was not taken: ${answer?.description}`, tag);
  }

  return () => {
    for (const stop of stops) stop();
    keptLink.meetingUrl = "";
  };
}

/** The more videos there are, the smaller each is shown. */
function publishVideoMode({ share, members }: CommonDataModel): PublishVideoMode {
  if (share.isSharing || members.videoCount >= 6) return PublishVideoMode.NORMAL;
  return members.videoCount < 3 ? PublishVideoMode.SUPERQULITY : PublishVideoMode.HIGHQULITY;
}
