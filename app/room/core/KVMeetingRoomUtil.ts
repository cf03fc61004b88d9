import { Screen } from "../../platform/frame/Screen";

/** What the room's views reckon with. A view that reads it redraws when the frame changes. */
export const KVMeetingRoomUtil = {
  isVertical: () => Screen.width < Screen.height,

  /** Without the edge that a notch covers. */
  topBarHeight: () => (KVMeetingRoomUtil.isVertical() ? 66 : 46),
  bottomBarHeight: 60,
};
