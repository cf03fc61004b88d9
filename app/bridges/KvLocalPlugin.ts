import { isIOS } from "../platform/device/platformKind";
import { bridge } from "./wire/bridge";
import { bytes, flag, id, number, text } from "./wire/kinds";
import { asFlag, asMap, asNumber, asText, ignored, orNone, type Reader } from "./wire/readers";

/** What the update check found. The code is 0 for a newer version and -2 while one is being downloaded. */
export interface UpdateResp {
  isForce: boolean;
  code: number;
  /** The new version in all languages, each under a line such as "lang[en]". */
  desc: string;
}

const yes: Reader<boolean> = (reply) => reply === 1;

const asUpdateResp: Reader<UpdateResp> = (reply) => {
  const { isForce, code, desc } = asMap(JSON.parse(asText(reply)));
  return { isForce: asFlag(isForce), code: asNumber(code), desc: asText(desc) };
};

/** The entry's times are "yyyy-MM-dd HH:mm:ss" in `timeZone`, `cycleType` is the meeting's repeat rule. */
const calendarEntry = { title: text, startTime: text, endTime: text, timeZone: text };

/** The phone's own functions: updates, calendar, album, phone numbers, other apps. */
export const KvLocalPlugin = bridge(
  { channel: "kv_local_plugin" },
  {
    init: {
      args: {
        appId: text,
        uid: id,
        version: text,
        tdid: text,
        useContinueDownload: flag,
        apkCacheDir: text,
        isDebug: flag,
        slientDownloadWifiOnly: flag,
      },
      reply: ignored,
    },
    /** Type 1 is a check that the user asked for, 0 any other. */
    checkUpdate: { args: { type: number }, reply: asUpdateResp },
    downLoadAndInstall: { reply: ignored },

    checkCalendarAuthorization: { reply: yes },
    /** Asks the user to open the phone's settings. Each argument is the text of that key. */
    jumpToOpenCalendarAuthorization: {
      args: { Calander_unvailable: text, Calander_authority: text, Calander_go_setting: text, Cancel: text },
      reply: yes,
    },
    addCalendarNote: { args: { ...calendarEntry, note: text, cycleType: number }, reply: ignored },
    updateCalendarEvent: {
      args: {
        oldTitle: text,
        oldStartTime: text,
        oldEndTime: text,
        ...calendarEntry,
        note: text,
        cycleType: number,
        lastCycle: number,
        meetingId: text,
      },
      reply: ignored,
    },
    removeCalendarEvent: { args: { ...calendarEntry, meetingId: text }, reply: ignored },

    saveImageAction: { args: { imageDates: bytes }, reply: yes },
    getFreePhoneStorageInMB: { reply: asNumber },
    /** The country is a code of two letters, such as "CN". */
    isValidPhoneNumber: { args: { phoneNumber: text, countryCode: text }, reply: yes },
    getCountryCode: { reply: orNone(asText) },
    isQQAvailable: { reply: yes },
    isWeixinAvailable: { reply: yes },
    /** What the broadcast extension shares with the app. */
    getLocalValue: { args: { key: text, appGroup: text }, reply: orNone(asText) },
    /** The folder that the app shares with its broadcast extension; empty where there is none. */
    getiOSSharePath: {
      method: "getSharePath",
      args: { appGroup: text },
      reply: asText,
      only: isIOS,
      elsewhere: "",
    },
    stopIOSScreenRecord: { reply: asText, only: isIOS, elsewhere: "" },
  },
);
