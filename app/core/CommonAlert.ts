import type { ReactNode } from "react";
import { GlobalStatic } from "./navigation/GlobalStatic";
import type { PushedPage } from "./navigation/PageStack";

/** A question with two answers. */
export interface AlertQuestion {
  title?: string;
  content?: string;
  leftButtonTitle: string;
  rightButtonTitle: string;
  /** The left button. Runs when the alert has left its stack, as `confirm` does. */
  cancel?: () => void;
  /** The right button. */
  confirm?: () => void;
  /** Whether a tap beside the alert closes it. It does unless told otherwise. */
  barrierDismissible?: boolean;
  /** In the colours of a meeting room. */
  dark?: boolean;
}

let drawAlert = (question: AlertQuestion): ReactNode => {
  throw new Error(`Nobody draws the alert "${question.title}"`);
};

/** The view signs up here, so that rules can ask without knowing it. It stands on a page of its own. */
export function drawAlertsWith(draw: typeof drawAlert): void {
  drawAlert = draw;
}

export const CommonAlert = {
  showAlert(question: AlertQuestion, context = GlobalStatic.context): PushedPage {
    return context.push({ overlay: true, exitTime: 100, draw: () => drawAlert(question) });
  },
};
