/*
 * Times a volume event for 100 speakers on its way from the host's channel to a handler of
 * `PortixSonari`, without any room state behind it. Each round emits the same event and waits for
 * `delivered`. Copying that event is the baseline.
 */
import { test } from "vitest";
import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import { connectHost, delivered } from "../../app/platform/channels/channels";
import { recordingHost } from "../../app/platform/channels/recordingHost";
import { copyValue } from "../../protocol/values";
import { report, timeOf } from "../measure";

test("the volumes of 100 speakers, from the host to a handler, against copying the same list", async () => {
  const host = recordingHost({ portixsonari: { createEngine: 0 }, portixlogger: { info: null } });
  connectHost(host);
  await PortixSonari.createEngine({ appId: "1234567890", area: 0 });
  let heard = 0;
  // Adds 100 for each event that arrives. The sum only proves that the handler was called: if it
  // stayed at 0, the time would be that of events nobody heard.
  PortixSonari.addEventHandler({ onPlayVolumeIndication: (speakers) => (heard += speakers.length) });

  const speakers = Array.from({ length: 100 }, (_, index) => ({ uid: String(100_000 + index), volume: index, pts: 0 }));
  const event = { broadcastName: "onPlayVolumeIndication", broadcastData: { speakers, totalVolume: 60 } };
  const ours = await timeOf(1000, async () => {
    host.emit("portixsonari_event_channel", event);
    await delivered();
  });
  const baseline = await timeOf(1000, () => copyValue(event));
  if (heard === 0) throw new Error("Nobody heard the volumes");
  report("Volumes of 100 speakers", { ours, baseline, unit: "ms" });
});
