import { autorun } from "mobx";
import { DeepLinkBloc } from "../bridges/DeepLinkBloc";
import { VideoCaptureOrientation } from "../bridges/sonari/choices";
import { PortixSonari } from "../bridges/sonari/PortixSonari";
import { KVToast } from "../core/KVToast";
import { KVLogger, unawaited } from "../core/log/KVLogger";
import { OrientationUtil } from "../core/phone/OrientationUtil";
import { KVAppsFlyerUtils } from "../core/reports/KVAppsFlyerReporter";
import { getLocale } from "../core/texts/KVLocale";
import { connectivity } from "../platform/device/connectivity";
import { darkenSystemBars, keepScreenOn, showSystemBars } from "../platform/device/display";
import { isAndroid } from "../platform/device/platformKind";
import { frame, wide } from "../platform/frame/frame";
import { onLifeCycle } from "../platform/lifeCycle";
import { showOpenMeeting } from "../platform/openMeetings";
import { KVMeetingRoomUtil } from "./core/KVMeetingRoomUtil";
import type { RoomController } from "./core/RoomController";

const tag = "Room";

/** Prepares the phone for an open room. Returns a function that restores it. */
export function prepareDevice({ dataModel, context }: RoomController): () => void {
  keepScreenOn(true);
  if (isAndroid()) showSystemBars(false);
  darkenSystemBars(true);
  wide(true);
  unawaited(DeepLinkBloc.kickoffForegroundService(true), tag);
  KVAppsFlyerUtils.startInRoomOver30MinTimer();
  KVLogger.logInfo(`did enterRoom ${dataModel.meetingId} `, tag);

  const stops = [
    showOpenMeeting(dataModel.meetingId),
    connectivity.onChange((now) => {
      if (now === "none") KVToast.show(getLocale("Sign_bad_network"), { duration: 1 });
    }),
    onLifeCycle((state) => {
      KVLogger.logInfo(`${state} `, tag);
      dataModel.change({ isAppShown: state === "resumed" });
    }),
    autorun(() => frame.change({ beside: context.isSplit })),
    autorun(() => {
      const { PORTRAIT, LANDSCAPE } = VideoCaptureOrientation;
      const orientation = KVMeetingRoomUtil.isVertical() ? PORTRAIT : LANDSCAPE;
      unawaited(PortixSonari.setVideoCaptureOrientation({ orientation }), tag);
    }),
  ];

  return () => {
    for (const stop of stops) stop();
    OrientationUtil.setPortraitOrientation();
    darkenSystemBars(false);
    wide(false);
    frame.change({ beside: false });
    keepScreenOn(false);
    unawaited(DeepLinkBloc.kickoffForegroundService(false), tag);
    KVAppsFlyerUtils.cancelInRoomOver30MinTimer();
    KVLogger.logInfo("leave room dispose ", tag);
  };
}
