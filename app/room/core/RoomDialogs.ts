import type { PushedPage } from "../../core/navigation/PageStack";

/** What the room has to ask and to say in dialogs of its own. The page has the views for it. */
export interface RoomDialogs {
  /** Whether the camera may start. One of the answers comes when the user has closed the dialog. */
  askForCamera(answers: { onCancel: () => void; onConfirm: () => void }): Pick<PushedPage, "isOpen" | "remove">;
  /** Under which name a guest wants to be seen. The dialog stays until it is taken away. */
  askForName(question: { defaultName: string; onCheckNameIsValid: (name: string, dialog: PushedPage) => void }): void;
  /** That the host has moved the user to other seats. */
  tellRoleChange(message: string): void;
}
