import { reaction } from "mobx";
import { isScreenUid } from "../../../../protocol/uids";
import { PublishPlayType, PublishVideoMode } from "../../../bridges/sonari/choices";
import { PortixSonari } from "../../../bridges/sonari/PortixSonari";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { signedIn } from "../../../core/signedIn";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import { keptLink } from "../../../session/keptLink";
import { keptName } from "../../../session/keptName";
import { switchCamera, switchMic } from "../ownDevices";
import type { CommonDataModel } from "../state/CommonDataModel";
import { standInName } from "../state/OnlineUser";

const tag = "CommonDataModel";

/** Runs what must follow a change of the room's state, whatever caused it. Returns a function that stops it. */
export function followState(room: CommonDataModel): () => void {
  const { self, members, userHardwareState: devices, video, meetingId } = room;

  const stops = [
    // While the room is open, a reload of the page returns to it.
    reaction(
      () => room.meetingUrl,
      (link) => keptLink.keep(link, signedIn.isAnonymous),
    ),
    reaction(
      () => self.userName,
      (name) => {
        // A guest who has not confirmed the name that he was given is asked again after a reload.
        if (name !== standInName(self.userId) || keptName.in(meetingId)) keptName.keep(meetingId, name);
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
    // Ends full screen for a member who loses the right to show video. If he gets it back, he is shown in the grid.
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

  /** If this fails, the order is sent with the next change, or after the next reload. */
  async function tellOrder(list: readonly string[]): Promise<void> {
    video.told(list);
    const answer = await RoomRequestModel.updateVideoLayout({ meetingId, list });
    if (answer?.rescode !== 0) KVLogger.logError(`The video order was not taken: ${answer?.description}`, tag);
  }

  return () => {
    for (const stop of stops) stop();
    keptLink.meetingUrl = "";
    // Whoever comes again later has the name of his account.
    keptName.keep(meetingId, "");
  };
}

/** With more videos, each is shown smaller and needs less quality. */
function publishVideoMode({ share, members }: CommonDataModel): PublishVideoMode {
  if (share.isSharing || members.videoCount >= 6) return PublishVideoMode.NORMAL;
  return members.videoCount < 3 ? PublishVideoMode.SUPERQULITY : PublishVideoMode.HIGHQULITY;
}
