import { expect, test, vi } from "vitest";
import { newPerson } from "../../support/browser";
import { cuttableSocket } from "../../support/cuttableSocket";
import { TestMeeting } from "../../support/meeting";
import { patience } from "../../support/patience";
import { setStage } from "../../support/stage";

const stage = setStage();

/** Adds a member to the meeting, with both devices on. */
async function enter(meeting: TestMeeting) {
  const seat = meeting.invite();
  const page = await newPerson(stage.browser, "about:blank");
  const line = await cuttableSocket(page);
  await page.goto(`${stage.service.appOrigin}/e2e/pages/roomState.html`);
  await page.waitForFunction(() => window.roomState);
  await page.evaluate(({ uid, token, room }) => window.roomState.enter(uid, token, room), seat);
  return {
    uid: seat.uid,
    page,
    line,
    /** Sends a request about the meeting to the server. */
    ask: (name: string, wish: object) =>
      page.evaluate((asked) => window.roomState.ask(asked.name as never, asked.wish), { name, wish }),
  };
}

type Person = Awaited<ReturnType<typeof enter>>;

/** Waits until every member knows this, and until they agree on everything else: names may arrive later. */
async function expectAllToKnow(people: readonly Person[], expected: object): Promise<void> {
  const known = ({ page }: Person) => page.evaluate(() => window.roomState.known());
  for (const person of people) await expect.poll(() => known(person)).toMatchObject(expected);
  const agree = async () => {
    const [first, ...others] = await Promise.all(people.map(known));
    for (const other of others) expect(other).toEqual(first);
  };
  await vi.waitFor(agree, patience);
}

test("after all actions of a host, every member has the same state, also one who was offline meanwhile", async () => {
  const meeting = new TestMeeting(stage.service);
  const host = await enter(meeting);
  const ann = await enter(meeting);
  const ben = await enter(meeting);
  const all = [host, ann, ben];
  /** For each member: his rights, and which of his devices the others hear and see. */
  const members = (...states: [authority: number, mic: boolean, camera: boolean][]) => ({
    members: states.map(([authority, mic, camera], index) => {
      const uid = all[index]?.uid;
      return { userId: uid, userName: `Guest ${uid}`, authority, isAudioOff: !mic, isVideoOff: !camera };
    }),
  });
  await expectAllToKnow(all, members([255, true, true], [3, true, true], [3, true, true]));

  await host.ask("updateAllMediaAuth", { memberFAuthority: 2 });
  await expectAllToKnow(all, members([255, true, true], [2, false, true], [2, false, true]));

  await ann.ask("vmtgMtgmgrApplyMemberFAuthority", { isApplyAction: true, isApplyAudioType: true });
  await expectAllToKnow(all, { asking: [ann.uid] });
  const answer = { applyMember: ann.uid, isAgree: true, isApplyAudioType: true };
  await host.ask("vmtgMtgmgrHostHandlerFAuthority", answer);
  await expectAllToKnow(all, { ...members([255, true, true], [3, false, true], [2, false, true]), asking: [] });

  await ben.line.cut();
  await host.ask("updateAllMediaAuth", { memberFAuthority: 1 });
  await host.ask("lockMeeting", { isLock: true });
  await host.ask("updateMeetingHost", { memberId: ann.uid });
  ben.line.mend();
  const changed = members([255, true, true], [255, false, false], [1, false, false]);
  await expectAllToKnow(all, { ...changed, isLocked: true, videos: [ann.uid, host.uid] });

  await ann.ask("meetingKickoff", { member: ben.uid });
  await expect.poll(() => ben.page.evaluate(() => window.roomState.left)).toHaveLength(1);
  await expectAllToKnow([host, ann], members([255, true, true], [255, false, false]));
});

test("after a restart of the service the room continues, and its end reaches everybody", async () => {
  const meeting = new TestMeeting(stage.service);
  const host = await enter(meeting);
  const ann = await enter(meeting);
  const all = [host, ann];
  const both = (authority: number) => ({
    members: [
      { userId: host.uid, isHost: true, authority: 255, isVideoOff: false },
      { userId: ann.uid, isHost: false, authority, isVideoOff: authority === 1 },
    ],
  });
  await expectAllToKnow(all, both(3));
  await host.ask("updateAllMediaAuth", { memberFAuthority: 1 });
  await expectAllToKnow(all, { videos: [host.uid] });

  await stage.service.restart();
  await expect.poll(() => host.ask("lockMeeting", { isLock: true })).toBe(0);
  await expectAllToKnow(all, { ...both(1), videos: [host.uid], isLocked: true });

  await host.ask("endMeeting", {});
  for (const { page } of all) await expect.poll(() => page.evaluate(() => window.roomState.left)).toContain("end");
});
