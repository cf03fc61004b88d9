import { unawaited } from "../../core/log/KVLogger";
import type { RoomController } from "../core/RoomController";

/** What a tap does in an open room. */
export type KVAbsActionCmd = (room: RoomController) => void | Promise<void>;

export const KVActionInvoker = {
  /** Starts within the tap, for what browsers allow only then. Nobody waits for the end. */
  invokeCmd(cmd: KVAbsActionCmd, room: RoomController): void {
    unawaited((async () => cmd(room))(), "KVRoomActionCmd");
  },
};
