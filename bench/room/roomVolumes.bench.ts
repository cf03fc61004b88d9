/*
 * Times how long a volume event for 500 members takes to get from the host's channel into the
 * observable cells of `RoomMembers`. Each timed round emits one event and waits for `delivered`.
 * MobX autoruns stand for the drawn cells and the ordered list, and count how often they ran.
 * Copying one such event is the baseline.
 */
import { autorun } from "mobx";
import { test } from "vitest";
import { PortixSonari } from "../../app/bridges/sonari/PortixSonari";
import { connectHost, delivered } from "../../app/platform/channels/channels";
import { recordingHost } from "../../app/platform/channels/recordingHost";
import { RoomMembers } from "../../app/room/core/state/RoomMembers";
import { copyValue } from "../../protocol/values";
import { report, timeOf } from "../measure";

const wantedMs = 2;

test("the volumes of all 500 members of a room, from the host to their cells, against copying the same list", async () => {
  const host = recordingHost({ portixsonari: { createEngine: 0 }, portixlogger: { info: null } });
  connectHost(host);
  await PortixSonari.createEngine({ appId: "1234567890", area: 0 });
  const members = new RoomMembers();
  PortixSonari.addEventHandler({ onPlayVolumeIndication: (speakers) => members.setVolume(speakers) });

  const uids = Array.from({ length: 500 }, (_, index) => String(100_000 + index));
  for (const uid of uids) members.add(uid);
  let drawn = 0;
  let ordered = 0;
  // Each run adds 1 if the member has a volume above zero, so `drawn` counts redraws. Only 30 of
  // the 500 are watched.
  for (const uid of uids.slice(0, 30)) autorun(() => (drawn += Math.sign(members.getUser(uid)?.volume ?? 0)));
  autorun(() => (ordered += Math.sign(members.onlineList.length)));

  // Every member speaks, and each time at another volume.
  const events = Array.from({ length: 50 }, (_, time) => {
    // Volumes run from 1 to 100, never 0. From one event to the next every member's volume
    // changes, also from the last event back to the first, so no event leaves a watched cell as it
    // was.
    const speakers = uids.map((uid, index) => ({ uid, volume: 1 + ((index + time) % 100), pts: 0 }));
    return { broadcastName: "onPlayVolumeIndication", broadcastData: { speakers, totalVolume: 60 } };
  });
  let time = 0;
  const ours = await timeOf(500, async () => {
    time += 1;
    host.emit("portixsonari_event_channel", events[time % events.length]);
    await delivered();
  });
  const baseline = await timeOf(500, () => copyValue(events[0]));
  // After 500 events `drawn` must be at least 15,000. `ordered` got its 1 from the autorun's first
  // run, so a 2 would mean that a volume event also recomputed the list.
  if (drawn < time * 30 || ordered !== 1) throw new Error("The wrong cells were drawn");
  report("Volumes in a room of 500", { ours, baseline, unit: "ms" });
  if (ours > wantedMs) console.info(`MISSED: a volume event is to cost less than ${wantedMs} ms`);
});
