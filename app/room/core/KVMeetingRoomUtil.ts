import { Screen } from "../../platform/frame/Screen";

/** Sizes for the room's views. A view that reads them redraws when the frame changes. */
export const KVMeetingRoomUtil = {
  isVertical: () => Screen.width < Screen.height,

  /** Excludes the area under a notch. */
  topBarHeight: () => (KVMeetingRoomUtil.isVertical() ? 66 : 46),
  bottomBarHeight: 60,
};
