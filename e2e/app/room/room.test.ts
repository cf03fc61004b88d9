import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { cuttableSocket } from "../../support/cuttableSocket";
import { takesTouch } from "../../support/finger";
import { hears, misses, sees } from "../../support/inRoom";
import { TestMeeting } from "../../support/meeting";
import { pressBack } from "../../support/pressBack";
import { press } from "../../support/signIn";
import { setStage } from "../../support/stage";

const stage = setStage({ times: { seatAfterClose: 2 } });

const openPage = () => newPerson(stage.browser, "about:blank");

/** Opens the meeting's room for a new member, whose camera is on only if `isSeen`. */
async function enter(meeting: TestMeeting, nick: string, { isSeen = false, page = openPage() } = {}): Promise<Page> {
  const entering = await page;
  await entering.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
  await meeting.openRoom(entering, { nick, closeCamera: !isSeen });
  if (isSeen) await press(entering, "Open");
  return entering;
}

const member = (page: Page, name: string) => page.getByRole("article", { name });

test("a member who is offline for ten seconds stays visible, and then gets what he missed", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(meeting, "Anna", { isSeen: true });
  const page = openPage();
  const line = await cuttableSocket(await page);
  const ben = await enter(meeting, "Ben", { isSeen: true, page });
  await sees(anna, "Ben");
  await line.cut();
  const tenSeconds = anna.waitForTimeout(10_000);
  const away = ben.getByText("Network is unavailable");
  const carla = await enter(meeting, "Carla", { isSeen: true });
  await tenSeconds;
  await away.waitFor();
  await sees(anna, "Ben", "Carla");
  line.mend();
  await sees(ben, "Anna", "Carla");
  expect(await away.isVisible()).toBe(false);
  await hears(carla, "Ben");
});

test("a member who closes or reloads his page leaves the meeting", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(meeting, "Anna");
  const ben = await enter(meeting, "Ben");
  const carla = await enter(meeting, "Carla");
  await member(anna, "Carla").waitFor();
  await Promise.all([ben.close(), carla.reload()]);
  await misses(anna, "Ben");
  await misses(anna, "Carla");
});

test("a member who leaves while still joining leaves no device open", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(meeting, "Anna");
  const page = openPage();
  await (await page).addInitScript(recordTracks);
  const ben = await enter(meeting, "Ben", { page });
  await press(ben, "Leave meeting");
  await press(ben, "Confirm");
  await member(anna, "Anna").waitFor();
  await misses(anna, "Ben");
  await expect.poll(() => ben.evaluate(() => window.tracks.map(({ readyState }) => readyState))).not.toContain("live");
});

test("a member who leaves and rejoins at once sees everybody, himself too", async () => {
  const meeting = new TestMeeting(stage.service);
  const anna = await enter(meeting, "Anna", { isSeen: true });
  const ben = await enter(meeting, "Ben", { isSeen: true });
  await sees(ben, "Anna", "Ben");
  await press(ben, "Leave meeting");
  await press(ben, "Confirm");
  const { uid, token, room } = meeting.invite();
  await ben.evaluate((seat) => window.room.enter(seat.uid, seat.token, seat.room, { nick: "Ben" }), {
    uid,
    token,
    room,
  });
  await press(ben, "Open");
  // The old room is still sliding out.
  await takesTouch(ben);
  await sees(ben, "Anna", "Ben");
  await sees(anna, "Ben");
});

test("the camera's light soon goes out for a member who joins without video", async () => {
  const page = openPage();
  await (await page).addInitScript(recordTracks);
  const anna = await enter(new TestMeeting(stage.service), "Anna", { page });
  await anna.waitForFunction(() => window.tracks.length > 0);
  const cameras = () =>
    anna.evaluate(() => window.tracks.filter(({ kind }) => kind === "video").map(({ readyState }) => readyState));
  await expect.poll(cameras, { timeout: 7_000 }).toEqual(["ended"]);
});

/** Records every track that the page gets from camera and microphone. */
function recordTracks(): void {
  const { mediaDevices, permissions } = navigator;
  // Forces the page to open its devices to learn whether it may use them.
  permissions.query = () => Promise.reject(new TypeError("Not told"));
  window.tracks = [];
  // A blank page has no `mediaDevices`.
  const open = mediaDevices?.getUserMedia.bind(mediaDevices);
  if (!open) return;
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await open(wanted);
    window.tracks.push(...stream.getTracks());
    return stream;
  };
}

declare global {
  interface Window {
    tracks: MediaStreamTrack[];
  }
}

test("going back closes what covers the room, and never the room", async () => {
  const page = await enter(new TestMeeting(stage.service), "Anna");
  await press(page, "Leave meeting");
  const alert = page.getByRole("alertdialog", { name: "Leave meeting" });
  await alert.waitFor();
  await pressBack(page);
  await alert.waitFor({ state: "detached" });
  await pressBack(page);
  await page.waitForTimeout(100);
  expect(await member(page, "Anna").isVisible()).toBe(true);
});
