/*
 * Fills a meeting with guests over real sockets and times each join. Every guest logs in, opens
 * the chat, joins the room and subscribes before the next one starts. The clients only count
 * frames, so each call states how many it waits for.
 */
import { encodeFrame } from "../../protocol/frames";
import type { ValueMap } from "../../protocol/values";
import type { RunningService } from "../../service/startService";
import { addGuest } from "../../service/store/guests";
import { addMeetingNow } from "../../service/testing/addMeetingNow";
import type { Clients } from "./startClients";

/** Adds guests to one meeting, one after another. Returns for each join the time until all others knew of it. */
export async function fillRoom(service: RunningService, clients: Clients, count: number) {
  const room = addMeetingNow(service.store, "1", { maxmember: count });
  const origin = service.appOrigin;
  // Replacing the first "http" also turns "https" into "wss". Socket number `from` later belongs
  // to guest number `from`.
  await clients.open({ address: `${origin.replace("http", "ws")}/ws`, origin, count });
  const chatRoomId = Number(room);
  const joins: number[] = [];
  let uid = "0";
  for (let from = 0; from < count; from += 1) {
    const call = (ch: string, m: string, a: ValueMap, expected = 1) =>
      clients.send({ from, frame: encodeFrame({ id: 1, ch, m, a }), expected });
    const guest = addGuest(service.store, "bench", 3600);
    uid = guest.uid;
    await call("portix_acctra", "anonymousLogin", { uid: Number(uid), token: guest.token });
    await call("portix_chatto", "open", { uid: Number(uid) });
    // One answer goes to the guest and one event to each member already there: the first join
    // waits for 1 frame, the fourth for 4. Too high a number would wait forever.
    joins.push(await call("portix_chatto", "joinChatRoom", { chatRoomId }, 1 + from));
    await call("portix_service", "subscribeBroadcastWithParameters", {
      mUserGrps: [{ mGrpType: 1, mGrpId: chatRoomId }],
    });
  }
  // With a `count` of 0, `joins` is empty and `lastUid` is "0".
  return { room, joins, lastUid: uid };
}
