import { RoomTemplateInfoFlag } from "../../../protocol/generated/global_pb";
import type { Connection } from "../Connection";
import type { Room } from "../Room";

const texts = {
  forGood: { en_US: "You've been moved out and can't rejoin", zh_CN: "踢出会议,暂时无法进入" },
  forNow: { en_US: "You have been removed from the meeting", zh_CN: "您已被移出会议" },
};

/** The text for a member whom the host has removed. */
export function removalText(
  { template, meeting }: Room,
  uid: string,
  language: Connection["language"] = "en_US",
): string {
  const mayReturn =
    uid === meeting.organiser || (template.roomTemplateAuthority & RoomTemplateInfoFlag.TFAllowRejoin) !== 0;
  return texts[mayReturn ? "forNow" : "forGood"][language];
}
