import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { RoomTemplateInfoFlag, RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import type { TemplateInfo } from "./meetings";
import type { Store } from "./Store";

const { TFMemberaudio, THostaudio, TFHostvideo, TFMembervideo, TFAllowPrejoin, TFAllowRejoin } = RoomTemplateInfoFlag;

/** Everybody starts with his devices on, may come before the host, and come back after he was removed. */
export const openTemplate = {
  roomTemplateStatus: TFMemberaudio | THostaudio | TFHostvideo | TFMembervideo,
  roomTemplateAuthority: TFAllowPrejoin | TFAllowRejoin,
};

/** The settings that somebody's meetings start with. Who has none of his own may let in `maxMembers`. */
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

/** Who names no number gets room for 100, or for as many as he may have. */
export function limitMembers(template: TemplateInfo, highest: number): void {
  template.maxmember = Math.min(template.maxmember || 100, highest);
}

/** Keeps everything that the message holds, but for the limit, which is not his to change. */
export function keepTemplate(store: Store, uid: string, template: TemplateInfo, maxMembers: number): void {
  template.maxMemberLimit = templateOfAccount(store, uid, maxMembers).maxMemberLimit;
  limitMembers(template, template.maxMemberLimit);
  const info = toBinary(RoomTemplateInfoSchema, template);
  store.run("INSERT OR REPLACE INTO templates (uid, info) VALUES (?, ?)", uid, info);
}
