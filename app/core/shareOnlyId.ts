import { siteOrigin } from "../platform/address";

/** The personal link of a user who shares the app. The analytics credit him with everybody who follows it. */
export function shareOnlyId(uid: string, channel: number, source: number): string {
  return `${siteOrigin()}/share?shareuid=${uid}&sharechannel=${channel}&sharesource=${source}&sharetimestamp=${Date.now()}`;
}
