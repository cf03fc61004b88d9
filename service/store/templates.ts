import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { RoomTemplateInfoFlag, RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import type { TemplateInfo } from "./meetings";
import type { Store } from "./Store";

const { TFMemberaudio, THostaudio, TFHostvideo, TFMembervideo, TFAllowPrejoin, TFAllowRejoin } = RoomTemplateInfoFlag;

/** Members start with their devices on, may join before the host, and may rejoin after a removal. */
export const openTemplate = {
  roomTemplateStatus: TFMemberaudio | THostaudio | TFHostvideo | TFMembervideo,
  roomTemplateAuthority: TFAllowPrejoin | TFAllowRejoin,
};

/** The settings for a user's new meetings. If he has stored none, they allow `maxMembers`. */
export function templateOfAccount(store: Store, uid: string, maxMembers: number): TemplateInfo {
  const stored = store.row<{ info: Uint8Array }>("SELECT info FROM templates WHERE uid = ?", uid);
  if (stored) return fromBinary(RoomTemplateInfoSchema, stored.info);
  return create(RoomTemplateInfoSchema, {
    maxmember: maxMembers,
    maxMemberLimit: maxMembers,
    joinpasswd: "",
    hostpasswd: "",
    roomname: "",
    ...openTemplate,
  });
}

/** Limits the number of members to the highest allowed one. Without a number, it is 100. */
export function limitMembers(template: TemplateInfo, highest: number): void {
  template.maxmember = Math.min(template.maxmember || 100, highest);
}

/** Stores the whole message, except the highest limit, which the user cannot change. */
export function keepTemplate(store: Store, uid: string, template: TemplateInfo, maxMembers: number): void {
  template.maxMemberLimit = templateOfAccount(store, uid, maxMembers).maxMemberLimit;
  limitMembers(template, template.maxMemberLimit);
  const info = toBinary(RoomTemplateInfoSchema, template);
  store.run("INSERT OR REPLACE INTO templates (uid, info) VALUES (?, ?)", uid, info);
}
