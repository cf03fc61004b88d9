import { expect, test, vi } from "vitest";
import { KVLogger } from "../../core/log/KVLogger";
import { readCopied, readInvitation } from "./readInvitation";

const site = "https://app.example/?";
const password = "密码/ÄÖÜßx";
const hidden = "1Z601JS0GfS8+veh/6f6Hg==";
const own = `${site}meetingid=123456789&pwd=${hidden}&nickname=A&meetingid=5&pwd=x&title=100% R&D %233`;

test.each([
  ["as the app writes it, with a nickname that contains the same parameters", own, password],
  [
    "whose separators a mail program has encoded",
    own.replaceAll("&", "%26").replaceAll("=", "%3D").replaceAll("+", "%2B"),
    password,
  ],
  [
    "with a lone percent sign and only one encoded separator",
    `${site}meetingid=123456789%26pwd=&title=100%&lang=%E4%BD%A0`,
    "",
  ],
  ["with the whole password encoded", `${site}meetingid=123456789&pwd=${encodeURIComponent(hidden)}`, password],
  [
    "whose password has lost its last characters",
    `${site}meetingid=123456789&pwd=${hidden.replace(/=+$/, "")}`,
    password,
  ],
  ["with a password parameter that has no value", `${site}meetingid=0123456789&pwd&nickname=Ann`, ""],
  ["with blanks around its number", `${site}meetingid=%20123456789+#top`, ""],
])("an invitation %s leads to its meeting", (_, link, read) => {
  expect(readInvitation(link)).toMatchObject({ meetingId: "123456789", password: read });
});

test.each([
  ["a whole invitation", `0151 12345678 invites you\n${own}\nMeeting time：2030.01.01 08:00`, password],
  ["a number with blanks", "Meeting ID：123 456 789 Search to join", ""],
])("the meeting's number is read from %s", (_, text, read) => {
  expect(readCopied(text)).toEqual({ meetingId: "123456789", password: read });
});

test("an unencrypted password is used as it is and not logged", () => {
  const log = vi.spyOn(KVLogger, "logError").mockImplementation(() => {});
  expect(readInvitation(`${site}meetingid=5&pwd=nonsense!`).password).toBe("nonsense!");
  expect(String(log.mock.calls)).not.toContain("nonsense");
});

test.each([
  "",
  "?",
  "meetingid=5",
  "?shareid=abc",
  "?meetingid=",
  "?meetingid=five",
  `?meetingid=${"1".repeat(40)}`,
  "?%",
])("%j names no meeting", (query) => {
  expect(readInvitation(`https://app.example/${query}`).meetingId).toBeUndefined();
});
