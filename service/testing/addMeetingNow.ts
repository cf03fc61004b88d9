import type { MessageInitShape } from "@bufbuild/protobuf";
import type { RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { clockAt, timeText } from "../store/clock";
import { addMeeting } from "../store/meetings";
import type { Store } from "../store/Store";

/** Adds a meeting of one hour that begins now. Returns its number. */
export function addMeetingNow(
  store: Store,
  organiser: string,
  template: MessageInitShape<typeof RoomTemplateInfoSchema> = {},
): string {
  const begin = timeText(clockAt(Date.now()));
  const plan = { organiser, title: "Today", begin, duration: 3600, timeZone: "", cycle: 0, live: 0, instant: 0 };
  const allowed = { maxmember: 100, roomTemplateAuthority: 16, roomTemplateStatus: 15 };
  return addMeeting(store, plan, { ...allowed, ...template }).number;
}
