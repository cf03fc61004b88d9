import { frame } from "../../platform/frame/frame";

/** Sizes for the room's views. A view that reads them redraws when the frame changes. */
export const KVMeetingRoomUtil = {
  isVertical: () => !frame.isOnSide,

  /** Excludes the area under a notch. */
  topBarHeight: () => (KVMeetingRoomUtil.isVertical() ? 66 : 46),
  bottomBarHeight: 60,
};
