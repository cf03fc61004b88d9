import { isValueMap, type Value } from "../../protocol/values";
import type { Seat } from "./Rooms";

/**
 * Subscribes a member to the room's pushes after the event `since`, if `groups` has the room's group.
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
