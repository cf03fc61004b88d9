import { isValueMap, type Value } from "../../protocol/values";
import type { Seat } from "./Rooms";

/**
 * From now on the member gets the room's pushes, if the room's group is among those named. Given the number of an event,
 * he counts as having heard them since then.
 */
export function subscribe({ room, member }: Seat, groups: Value | undefined, since = room.events.last): boolean {
  const group = Array.isArray(groups)
    ? groups.find((one) => isValueMap(one) && one.mGrpId === Number(room.number))
    : undefined;
  if (!group) return false;
  if (typeof group.mGrpType === "number") room.groupType = group.mGrpType;
  member.hears.push ??= since;
  return true;
}
