import type { ReactNode } from "react";
import { GlobalStatic } from "./navigation/GlobalStatic";
import type { PushedPage } from "./navigation/PageStack";

/** A question with two answers. */
export interface AlertQuestion {
  title?: string;
  content?: string;
  leftButtonTitle: string;
  rightButtonTitle: string;
  /** The left button. Like `confirm`, it runs after the alert has closed. */
  cancel?: () => void;
  /** The right button. */
  confirm?: () => void;
  /** Whether a tap beside the alert closes it. True by default. */
  barrierDismissible?: boolean;
  /** In the colours of a meeting room. */
  dark?: boolean;
}

let drawAlert = (question: AlertQuestion): ReactNode => {
  throw new Error(`Nobody draws the alert "${question.title}"`);
};

/** The view registers here, so that code below it can show alerts without importing it. */
export function drawAlertsWith(draw: typeof drawAlert): void {
  drawAlert = draw;
}

export const CommonAlert = {
  showAlert(question: AlertQuestion, context = GlobalStatic.context): PushedPage {
    return context.push({ overlay: true, exitTime: 100, draw: () => drawAlert(question) });
  },
};
