import { setting } from "../../app/platform/address";
import { packageFacts } from "../../app/platform/device/packageFacts";
import { isIOS } from "../../app/platform/device/platformKind";
import { newId } from "../../app/platform/newId";
import { hasCallingCode, isForeignMobile } from "../../protocol/phoneNumber";
import type { ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";
import type { AppGroup } from "./AppGroup";
import type { CalendarEntry } from "./calendarFile";
import { saveFile } from "./saveFile";

/** "kv_local_plugin": the phone's own functions. Yes is the number 1, never `true`. */
export function localPlugin(appGroup: AppGroup): ChannelSide {
  return {
    init: () => null,
    checkUpdate: async () => JSON.stringify(await findUpdate()),
    downLoadAndInstall() {
      location.reload();
      return null;
    },

    checkCalendarAuthorization: () => 1,
    jumpToOpenCalendarAuthorization: () => 1,
    addCalendarNote: (args) => saveEntry({ ...entryOf(args), meetingId: meetingIdIn(String(args.note)) }, "keep"),
    updateCalendarEvent: (args) => saveEntry(entryOf(args), "keep"),
    removeCalendarEvent: (args) => saveEntry(entryOf(args), "cancel"),

    saveImageAction: ({ imageDates }) => (imageDates instanceof Uint8Array ? saveImage(imageDates) : 0),
    async getFreePhoneStorageInMB() {
      // iPhones support this since iOS 17.
      const { quota, usage = 0 } = (await navigator.storage?.estimate?.()) ?? {};
      return quota === undefined ? 1024 : (quota - usage) / 1024 / 1024;
    },

    async isValidPhoneNumber({ phoneNumber, countryCode }) {
      const { isSupportedCountry, isValidPhoneNumber } = await import("libphonenumber-js/max");
      const [number, country] = [String(phoneNumber), String(countryCode)];
      if (country === "CN" && isForeignMobile(number)) return 0;
      const written = hasCallingCode(number) ? `+${number.slice(2)}` : number;
      return isSupportedCountry(country) && isValidPhoneNumber(written, country) ? 1 : 0;
    },
    getCountryCode: () => setting("country") ?? "",

    // Other apps open through the browser's share sheet.
    isWeixinAvailable: () => ("share" in navigator ? 1 : 0),
    isQQAvailable: () => ("share" in navigator ? 1 : 0),

    getLocalValue: ({ key }) => appGroup.values.get(String(key)) ?? null,
    getSharePath: () => "/share",
    stopIOSScreenRecord() {
      appGroup.endCapture();
      return "";
    },
  };
}

async function findUpdate() {
  const response = await fetch("/version", { cache: "no-store", signal: AbortSignal.timeout(15_000) });
  if (!response.ok) throw new Error(`The service does not tell its version: ${response.status}`);
  const { version, isForce, desc } = await response.json();
  const isNewer = String(version).localeCompare(packageFacts.version, "en", { numeric: true }) > 0;
  return { isForce: isNewer && isForce === true, code: isNewer ? 0 : -1, desc: isNewer ? String(desc) : "" };
}

function entryOf({ meetingId, title, startTime, endTime, timeZone, note = "", cycleType }: ValueMap): CalendarEntry {
  return {
    meetingId: String(meetingId),
    title: String(title),
    startTime: String(startTime),
    endTime: String(endTime),
    timeZone: String(timeZone),
    note: String(note),
    cycleType: Number(cycleType) || 0,
  };
}

/** The note is an invitation, whose link contains the meeting's id. */
function meetingIdIn(note: string): string {
  return (/meetingid=(\d+)/.exec(note) ?? /(?:^|\D)(\d{9})(?!\d)/.exec(note))?.[1] ?? newId();
}

async function saveEntry(entry: CalendarEntry, action: "keep" | "cancel"): Promise<null> {
  const { calendarFile } = await import("./calendarFile");
  saveFile(new File([calendarFile(entry, action)], `${entry.meetingId}.ics`, { type: "text/calendar" }));
  return null;
}

/** On iOS only the share sheet can save to the photo album. */
async function saveImage(bytes: Uint8Array): Promise<number> {
  if (bytes.length === 0) return 0;
  const file = new File([bytes.slice()], `kestova-${Date.now()}.png`, { type: "image/png" });
  if (!isIOS() || !navigator.canShare?.({ files: [file] })) {
    saveFile(file);
    return 1;
  }
  return navigator.share({ files: [file] }).then(
    () => 1,
    () => 0,
  );
}
