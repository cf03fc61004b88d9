/*
 * Measures the time from the tap on "Join" to the other member's first video when every answer
 * takes 100 ms. The page reaches the app through the `slowLine` proxy, and its media line gets the
 * same delay. The other member sits in the undelayed browser of the stage, so only the joining
 * side is slow. `onEachWay` supplies whether the stage has a media server, and the report is named
 * accordingly.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson, openBrowser } from "../../e2e/support/browser";
import { onEachWay } from "../../e2e/support/eachWay";
import { mediaLine } from "../../e2e/support/mediaLine";
import { TestMeeting } from "../../e2e/support/meeting";
import { signIn } from "../../e2e/support/signIn";
import { setStage } from "../../e2e/support/stage";
import { middle, report } from "../measure";
import { joinWithApp } from "../support/joinWithApp";
import { slowLine } from "../support/slowLine";

/** In milliseconds: how long a phone waits for each answer. */
const roundTrip = 100;
/** In round trips. Each further answer that the app waits for is one more. */
const aim = 9.5;

onEachWay((hasMediaServer) => {
  const stage = setStage({ hasMediaServer });

  test("from the tap on join to the first video of the other on a slow line, in round trips", async () => {
    const { appOrigin } = stage.service;
    const { host, port } = new URL(appOrigin);
    // The proxy delays each direction, so half a round trip goes each way: 50 ms out and 50 ms
    // back.
    const proxy = await slowLine(Number(port), roundTrip / 2);
    // The rule sends connections for the app's host to the proxy's port, while the page's address
    // and origin remain those of the app.
    const browser = await openBrowser("--disable-3d-apis", `--host-resolver-rules=MAP ${host} 127.0.0.1:${proxy}`);
    const page = await newPerson(browser, appOrigin);
    await signIn(page, stage.service, "13800000001", "Anna");
    const times: number[] = [];
    for (let round = 0; round < 7; round += 1) {
      const other = await new TestMeeting(stage.service).enter(stage.browser);
      await other.join();
      await other.page.waitForTimeout(1000);
      // `joinWithApp` opens a new tab in each round and calls this before it joins, so each new
      // page gets its own delay.
      const slowDown = async (page: Page) => {
        (await mediaLine(page)).delay = roundTrip / 2;
      };
      times.push(await joinWithApp(page.context(), appOrigin, other.room, slowDown));
      await other.page.context().close();
    }
    const way = hasMediaServer ? "through the media server" : "from browser to browser";
    // With the round trip as baseline, the result reads as a number of round trips: 930 ms are 9.3
    // of them.
    report(`First picture ${way}`, { ours: middle(times), baseline: roundTrip, unit: "ms", aim });
    await browser.close();
  });
});
