import { toBase64, toLinkBase64 } from "../../../protocol/base64";
import { buildFacts } from "../../../protocol/build";
import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { hidePassword } from "../../../protocol/meetingLink";
import { KVConfig } from "../../core/KVConfig";
import { signedIn } from "../../core/signedIn";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { siteOrigin } from "../../platform/address";
import { UserInfo } from "../../session/UserInfo";

/** Where people get the app. */
export function downloadLink(): string {
  return `${siteOrigin()}/download${KVConfig.languageParam()}`;
}

/** The same, with the personal link of the user who invites. */
export function downloadShareLink(personalLink: string): string {
  return `${siteOrigin()}/download?shareid=${toBase64(bytesOf(personalLink))}${KVConfig.languageParam("&")}`;
}

/**
 * The page that shows an invitation and opens the app. Names and titles are not encoded, because the apps that read the
 * link expect that. Only "#" is, as it would cut off the rest.
 */
export function meetingShareLink(meeting: MeetingSummaryInfo, channel: number, personalLink: string): string {
  const { meetingId, joinPasswd, beginTime, duration, title } = meeting;
  const shareId = toLinkBase64(bytesOf(personalLink));
  const facts = {
    meetingid: meetingId,
    pwd: joinPasswd && hidePassword(joinPasswd, buildFacts.linkKey),
    nickname: UserInfo.userInfo.nick,
    disablemic: 0,
    disablecamera: 0,
    starttime: momentOf(beginTime),
    duration,
    channel,
    uid: signedIn.uid,
    title,
    shareid: shareId,
    sharetimestamp: shareId,
  };
  const query = Object.entries(facts).map(([name, value]) => `${name}=${value}`);
  return `${siteOrigin()}/meeting-share?${query.join("&")}${KVConfig.languageParam("&")}`.replaceAll("#", "%23");
}

function bytesOf(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}

/** In milliseconds since 1970; empty if the time cannot be read. */
function momentOf(beginTime: string): number | "" {
  try {
    return TimeUtil.getMoment(beginTime, serverZone).epochMilliseconds;
  } catch {
    return "";
  }
}
