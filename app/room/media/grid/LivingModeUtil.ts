import { Screen } from "../../../platform/frame/Screen";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import type { Place } from "../Place";

/** In pixels, between two cells. Half of it between a cell and the page's edge. */
const gap = 4;

/** The places of members on a page. Pages exclude the areas under notches and rounded corners. */
export const LivingModeUtil = {
  wholePage: (): Place => ({
    x: 0,
    y: 0,
    width: Screen.meetingWidth - Screen.leftMargin - Screen.rightMargin,
    height: Screen.height - Screen.topMargin - Screen.bottomMargin,
  }),

  /** One of four cells of the same size, from left to right, then down. */
  quarter(index: number): Place {
    const page = LivingModeUtil.wholePage();
    const width = Math.floor(page.width / 2) - gap;
    const height = Math.floor(page.height / 2) - gap;
    return {
      x: index % 2 === 0 ? gap / 2 : page.width - width - gap / 2,
      y: index < 2 ? gap / 2 : page.height - height - gap / 2,
      width,
      height,
    };
  },

  /** The user's own video over the other member's. */
  corner(): Place {
    const [width, height] = KVMeetingRoomUtil.isVertical() ? [110, 195] : [222, 124];
    return { x: LivingModeUtil.wholePage().width - width - 10, y: 10, width, height };
  },
};
