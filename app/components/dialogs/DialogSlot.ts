import type { PushedPage } from "../../core/navigation/PageStack";

/** Holds one dialog at a time: the next one replaces it. */
export class DialogSlot {
  private shown: PushedPage | undefined;

  show(open: () => PushedPage): void {
    this.dismiss();
    this.shown = open();
  }

  dismiss(): void {
    this.shown?.remove();
  }
}
