import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import type { Room } from "./Room";
import type { Seat } from "./Rooms";

/** The group that stands for this room, if it is among those named. */
export function groupOf(groups: Value | undefined, room: Room): ValueMap | undefined {
  if (!Array.isArray(groups)) return undefined;
  return groups.find((group) => isValueMap(group) && group.mGrpId === Number(room.number));
}

/** From now on the member gets the room's pushes. */
export function subscribe({ room, member }: Seat, { mGrpType }: ValueMap): void {
  if (typeof mGrpType === "number") room.groupType = mGrpType;
  member.hears.push ??= room.events.last;
}
