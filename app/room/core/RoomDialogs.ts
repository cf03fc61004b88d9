import type { PushedPage } from "../../core/navigation/PageStack";

/** The room's own dialogs. The page provides their views. */
export interface RoomDialogs {
  /** Asks whether the camera may start. One of the callbacks runs when the user has closed the dialog. */
  askForCamera(answers: { onCancel: () => void; onConfirm: () => void }): Pick<PushedPage, "isOpen" | "remove">;
  /** Asks a guest for his name. The dialog stays open until it is removed. */
  askForName(question: { defaultName: string; onCheckNameIsValid: (name: string, dialog: PushedPage) => void }): void;
  /** Tells the user that the host has moved him to other seats. */
  tellRoleChange(message: string): void;
}
