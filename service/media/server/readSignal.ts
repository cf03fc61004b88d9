import { PictureSize, type ToMediaServer } from "../../../protocol/mediaServer";
import { isValueMap, type Value } from "../../../protocol/values";

const isUid = (value: Value): value is string => typeof value === "string" && /^\d{1,19}$/.test(value);
const isSize = (value: Value | undefined): value is PictureSize => Object.values<unknown>(PictureSize).includes(value);

/** Returns `undefined` for an invalid signal. */
export function readSignal(data: Value): ToMediaServer | undefined {
  if (!isValueMap(data)) return undefined;
  const { up, down, sdp, wishes, size } = data;
  if (Array.isArray(wishes) && isSize(size)) return { wishes: wishes.filter(isUid), size };
  const description = typeof sdp === "string" ? { sdp } : undefined;
  if (typeof up === "string") return { up, ...description };
  return typeof down === "string" ? { down, ...description } : undefined;
}
