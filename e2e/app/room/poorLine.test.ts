import { test } from "vitest";
import { newPerson } from "../../support/browser";
import { onMediaServer } from "../../support/eachWay";
import { sees, seesOnlyName } from "../../support/inRoom";
import { TestMeeting } from "../../support/meeting";
import { press } from "../../support/signIn";
import { setStage } from "../../support/stage";

/** Only with the media server: between browsers the sender lowers the video for each viewer. */
onMediaServer(() => {
  const stage = setStage({ hasMediaServer: true });
  const openPage = () => newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/room.html`);

  test("on a line too slow for video, and on one that is down, a member sees the others' names and is told why", async () => {
    const meeting = new TestMeeting(stage.service);
    const anna = await openPage();
    await meeting.openRoom(anna, { nick: "Anna" });
    await press(anna, "Open");
    const ben = await openPage();
    await meeting.openRoom(ben, { nick: "Ben", closeCamera: true });
    await sees(ben, "Anna");
    // From now on each packet counts as missing at first. What really gets lost would depend on the machine.
    await ben.evaluate(() => {
      const { getStats } = RTCPeerConnection.prototype;
      RTCPeerConnection.prototype.getStats = async function () {
        const report = await getStats.call(this);
        return new Map([...report].map(([id, entry]) => [id, { ...entry, nackCount: entry.packetsReceived }]));
      };
    });
    await ben.getByText("Your network is too slow for video").waitFor();
    await seesOnlyName(ben, "Anna");
    await ben.evaluate(() => {
      Object.defineProperty(RTCPeerConnection.prototype, "connectionState", { get: () => "connecting" });
    });
    await ben.getByText("Network is unavailable").waitFor();
  });
});
