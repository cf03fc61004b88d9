import { withBits } from "../../core/bits";
import { mayAct } from "../../core/ClickUtil";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { type Device, deviceBits } from "../core/state/Device";
import { inTurn } from "./inTurn";
import type { KVAbsActionCmd } from "./KVActionInvoker";
import { tellOutcome } from "./tellOutcome";

/** Forbids everybody to use the microphone or the camera without asking, or allows it again. */
export function banMediaAthority(device: Device, isBanned: boolean): KVAbsActionCmd {
  return async (room) => {
    if (!mayAct({ offline: "Internet_is_not_work" })) return;
    const { dataModel } = room;
    const { meetingId, rights } = dataModel;
    await inTurn(dataModel, async () => {
      const memberFAuthority = withBits(rights.allFAuthority & 3, deviceBits[device], !isBanned);
      const isDone = await tellOutcome(room, RoomRequestModel.updateAllMediaAuth({ meetingId, memberFAuthority }));
      // The servers also push this. The first to arrive counts.
      if (isDone) dataModel.setAllFAthority(memberFAuthority);
    });
  };
}

/** Locks the meeting for new members, or unlocks it. */
export const KVActionCmdLock: KVAbsActionCmd = async (room) => {
  if (!mayAct({ offline: "Internet_is_not_work" })) return;
  const { meetingId, roomIsLock } = room.dataModel;
  const asked = RoomRequestModel.lockMeeting({ meetingId, isLock: !roomIsLock });
  if (await tellOutcome(room, asked)) room.dataModel.change({ roomIsLock: !roomIsLock });
};
