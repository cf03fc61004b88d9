import { unawaited } from "../../core/log/KVLogger";
import type { RoomController } from "../core/RoomController";

/** A command that a tap runs in an open room. */
export type KVAbsActionCmd = (room: RoomController) => void | Promise<void>;

export const KVActionInvoker = {
  /** Runs the command at once: browsers allow some things only during the tap. Does not wait for its end. */
  invokeCmd(cmd: KVAbsActionCmd, room: RoomController): void {
    unawaited((async () => cmd(room))(), "KVRoomActionCmd");
  },
};
