import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fromLinkBase64 } from "../../../protocol/base64";
import { MeetingSummaryInfoSchema } from "../../../protocol/generated/global_pb";
import { KVToast } from "../../core/KVToast";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../platform/channels/recordingHost";
import { UserInfo } from "../../session/UserInfo";
import { invitationText } from "./invitationText";
import type { ShareApp } from "./ShareApp";
import { ShareUtil } from "./ShareUtil";

const site = "https://site.example";
const meeting = create(MeetingSummaryInfoSchema, {
  meetingId: "123456789",
  title: "100% R&D #3",
  beginTime: "2026-03-01 09:00:00",
  duration: 5400,
  joinPasswd: "1234",
  originateName: "Ann",
});
const writeText = vi.fn(async (_text: string) => {});

let host: RecordingHost;

function answering(code: number): void {
  host = recordingHost({
    portix_share: { shareWithPlatform: { success: code === 0, code, message: "", data: null } },
    portixlogger: { info: null, error: null },
    portixtallyo: { reportEvent: null },
  });
  connectHost(host);
}

beforeEach(() => {
  vi.stubEnv("TZ", "Europe/Berlin");
  vi.stubGlobal("document", { querySelector: () => ({ content: site }) });
  vi.stubGlobal("navigator", { clipboard: { writeText } });
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "42", isAnonymous: false });
  UserInfo.userInfo.change({ nick: "#1" });
  KVToast.loadingDismiss();
  writeText.mockReset();
});

afterEach(() => {
  KVToast.loadingDismiss();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

test("a meeting's card has a link with the facts of the meeting", async () => {
  answering(0);
  ShareUtil.shareMeetingTo("qq", meeting, 5);
  await vi.waitFor(() => expect(KVToast.current?.text).toBe("Share succeed"));
  const card = host.calls.find(({ channel }) => channel === "portix_share")?.args;
  expect(card).toMatchObject({
    channel: 3,
    title: "Meeting notification",
    content: "User #1 Invite you to join meeting 【100% R&D #3】，Please download and attend meeting on time!",
  });
  const { origin, pathname, searchParams, hash } = new URL((card as { url: string }).url);
  expect(`${origin}${pathname}${hash}`).toBe(`${site}/meeting-share`);
  const { shareid, sharetimestamp, pwd, ...facts } = Object.fromEntries(searchParams);
  expect(facts).toEqual({
    meetingid: "123456789",
    nickname: "#1",
    disablemic: "0",
    disablecamera: "0",
    starttime: String(Date.parse("2026-03-01T09:00:00+08:00")),
    duration: "5400",
    channel: "1",
    uid: "42",
    // The title is not encoded, so it ends at its "&".
    title: "100% R",
    "D #3": "",
    lang: "en_US",
  });
  expect(pwd).toBeTruthy();
  expect(sharetimestamp).toBe(shareid);
  expect(new TextDecoder().decode(fromLinkBase64(String(shareid)))).toMatch(
    `${site}/share?shareuid=42&sharechannel=2&sharesource=5&`,
  );
});

test.each<[ShareApp, number, string | undefined]>([
  ["wechat", 0, "Share succeed"],
  ["wechat", 1, undefined],
  ["dingtalk", 0, "Starting DingTalk"],
  ["dingtalk", 1, "Sharing failure"],
])("%s, answered by %i: %s", async (app, code, toast) => {
  answering(code);
  ShareUtil.shareDownloadTo(app, 4);
  await host.settle();
  expect(KVToast.current?.text).toBe(toast);
  expect(writeText).not.toHaveBeenCalled();
});

test.each<[ShareApp, number]>([
  ["qq", 30_001],
  ["dingtalk", 300_001],
])("without a share sheet, the invitation for %s is copied", async (app, code) => {
  answering(code);
  ShareUtil.shareMeetingTo(app, meeting, 5);
  await vi.waitFor(() => expect(KVToast.current?.text).toBe("Information copied"));
  expect(writeText.mock.calls[0]?.[0]).toMatch(
    /on time!\nhttps:\/\/site\.example\/meeting-share\?meetingid=123456789&\S+$/,
  );
  writeText.mockRejectedValue(new DOMException("", "NotAllowedError"));
  ShareUtil.shareMeetingTo(app, meeting, 5);
  await vi.waitFor(() => expect(KVToast.current?.text).toBe("Sharing failure"));
});

test("an invitation contains all that is needed to join", () => {
  const text = invitationText(meeting, `${site}/meeting-share?meetingid=123456789`);
  expect(text.split("\n").map((line) => line.trimEnd())).toEqual([
    "Important notice: your meeting is about to start!",
    "Click link to join:",
    `${site}/meeting-share?meetingid=123456789`,
    "Topic：100% R&D #3",
    "Time：2026.03.01 02:00 To 03:30",
    "Meeting ID：123456789 Search to join",
    "Initiator:  Ann",
    "Meeting password：1234",
    "",
    expect.stringContaining("Kestova"),
  ]);
});

test("an invitation leaves out what the meeting lacks, and leads to the app without a link", () => {
  const text = invitationText(create(MeetingSummaryInfoSchema, { meetingId: "123456789", title: "Plans" }));
  expect(text).toContain(`\n${site}/download?lang=en_US\n`);
  expect(text).not.toMatch(/Time：|password|Live/);
});
