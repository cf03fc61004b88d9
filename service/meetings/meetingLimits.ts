import { toBinary } from "@bufbuild/protobuf";
import { RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { textLimits } from "../../protocol/textLimits";
import { tryLater } from "../../protocol/tryLater";
import { Refusal } from "../ground/results";
import { countListed, type TemplateInfo } from "../store/meetings";
import type { Store } from "../store/Store";

// The service loads all of a user's meetings, with their templates, each time he opens a list. Everybody else waits.
const mostListed = 500;
/** In bytes. */
const largestTemplate = 8192;

/**
 * Refuses one more meeting if the user has too many. Those started at once count on their own, so that planned ones
 * never keep him from starting one. The meeting `except` is there already.
 */
export function checkCount(store: Store, organiser: string, instant: 0 | 1, except?: string): void {
  if (countListed(store, { organiser, instant }, except) >= mostListed) throw new Refusal(tryLater);
}

export function checkTemplate(template: TemplateInfo, stored: TemplateInfo): void {
  const { joinpasswd } = template;
  // Members could not type a longer password. One that is stored already stays valid.
  const isTooLong = joinpasswd !== stored.joinpasswd && joinpasswd.length > textLimits.meetingPassword;
  if (isTooLong) throw new Refusal(3600001);
  if (toBinary(RoomTemplateInfoSchema, template).length > largestTemplate) throw new Refusal(3600001);
}
