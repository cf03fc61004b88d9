import { siteOrigin } from "../platform/address";

/** The personal link of a user who shares the app. Whoever follows it is counted as brought by him. */
export function shareOnlyId(uid: string, channel: number, source: number): string {
  return `${siteOrigin()}/share?shareuid=${uid}&sharechannel=${channel}&sharesource=${source}&sharetimestamp=${Date.now()}`;
}
