import type { ReactNode } from "react";
import type { PageStack, PushedPage } from "../../core/navigation/PageStack";
import { frame } from "../../platform/frame/frame";
import { placeInFrame } from "../../platform/frame/measureInFrame";
import type { DialogLook } from "./DialogView";
import { OlvyDialog } from "./OlvyDialog";

/** The caller's view brings its own look. */
const bare: DialogLook = { backgroundColor: "none", borderRadius: 8 };

/** A box over the open meeting, which is not dimmed. */
export function showMeetingDialog(
  draw: () => ReactNode,
  context: PageStack,
  look: Pick<DialogLook, "gravity" | "margin" | "label"> = {},
): PushedPage {
  return OlvyDialog.show(draw, { ...bare, barrierColor: "none", ...look }, context);
}

/** The same, above the bar at the lower edge. */
export function showMeetingDialogBottom(
  draw: () => ReactNode,
  context: PageStack,
  look: Pick<DialogLook, "label"> = {},
): PushedPage {
  return showMeetingDialog(draw, context, {
    gravity: "bottom",
    margin: "0 0 calc(70px + var(--frame-bottom))",
    ...look,
  });
}

/** A small box at the view that opened it: below it, or above where there is no room. */
export function showMeetingSwitchAlert(
  anchor: Element,
  draw: () => ReactNode,
  look: Pick<DialogLook, "dismissCallBack"> & { label: string },
): PushedPage {
  const { left, right, top, bottom } = placeInFrame(anchor);
  const isAtLeft = left + right < frame.width;
  const isBelow = bottom < frame.height * 0.75;
  const gap = 6;
  return OlvyDialog.show(draw, {
    ...bare,
    barrierColor: "none",
    duration: 150,
    gravity: `${isAtLeft ? "left" : "right"}${isBelow ? "Top" : "Bottom"}`,
    margin: [
      isBelow ? bottom + gap : 0,
      isAtLeft ? 0 : frame.width - right,
      isBelow ? 0 : frame.height - top + gap,
      isAtLeft ? left : 0,
    ]
      .map((side) => `${side}px`)
      .join(" "),
    ...look,
  });
}
