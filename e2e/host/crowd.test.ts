import { test } from "vitest";
import { newPerson } from "../support/browser";
import { onMediaServer } from "../support/eachWay";
import { TestMeeting } from "../support/meeting";
import { setStage } from "../support/stage";

onMediaServer(() => {
  const stage = setStage({ hasMediaServer: true });

  test("in a room of thirteen all are heard, and each page of the grid shows its pictures", async () => {
    const meeting = new TestMeeting(stage.service);
    const viewer = await meeting.enter(stage.browser);
    await viewer.join();
    const crowd = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/crowd.html`);
    const seats = Array.from({ length: 12 }, () => meeting.invite());
    await crowd.evaluate((seats) => window.crowd.join(seats), seats);
    await crowd.evaluate(() => window.crowd.send({ audio: true, video: true }));

    const uids = seats.map(({ uid }) => uid);
    for (const from of [0, 4, 8]) {
      const page = uids.slice(from, from + 4);
      await viewer.page.evaluate((uids) => window.member.show([uids]), page);
      for (const uid of page) await viewer.hears("onRemoteVideoPlay", { uid });
    }
    for (const uid of uids) {
      await viewer.page.waitForFunction(
        (uid) => window.member.volumesOf(uid).some((volume) => Number(volume) > 0),
        uid,
      );
    }
  });
});
