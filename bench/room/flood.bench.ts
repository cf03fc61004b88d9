/*
 * Checks how far one member's heavy requests hold up the chat of others on the same service. It
 * works without a browser: one set of clients forms a room of two, another holds a single
 * signed-in connection that asks for a long meeting list. In each round the list is requested once
 * for the baseline, then 300 times at once, while the room sends chat lines one after another
 * until the flood is answered.
 */
import { create, toBinary } from "@bufbuild/protobuf";
import { test } from "vitest";
import { startTestService } from "../../e2e/support/testService";
import { MeetingService } from "../../protocol/catalogue";
import { encodeFrame } from "../../protocol/frames";
import type { ValueMap } from "../../protocol/values";
import { addAccount } from "../../service/store/accounts";
import { clockAt, timeText } from "../../service/store/clock";
import { rememberSignIn } from "../../service/store/signIns";
import { addMeetingNow } from "../../service/testing/addMeetingNow";
import { middle, report } from "../measure";
import { fillRoom } from "../support/roomOf";
import { startClients } from "../support/startClients";

const meetings = 200;
const queries = 300;

test("a chat line while another member requests 300 lists at once, against one such list", async () => {
  const service = await startTestService();
  const [members, flooder] = [startClients(), startClients()];
  try {
    const { room } = await fillRoom(service, members, 2);
    const { uid } = addAccount(service.store, { mobile: "13800000001", uac: 86 });
    // The account gets 200 meetings and the query asks for as many rows, so that an answer has a
    // long list to carry.
    for (let made = 0; made < meetings; made += 1) addMeetingNow(service.store, uid);
    const origin = service.appOrigin;
    await flooder.open({ address: `${origin.replace("http", "ws")}/ws`, origin, count: 1 });
    // Each frame is encoded once and sent many times, so the id stays 1 and the clients are told
    // how many frames to expect.
    const call = (ch: string, m: string, a: ValueMap) => encodeFrame({ id: 1, ch, m, a });
    const signin = rememberSignIn(service.store, uid, "bench");
    const enter = call("portix_acctra", "autoLoginWithParameters", { signin });
    // The queries need a signed-in connection, so this answer is awaited first.
    await flooder.send({ from: 0, frame: enter, expected: 1 });

    const { name, request } = MeetingService.vmtgMtgmgrQueryMeetingSchedule;
    const now = timeText(clockAt(Date.now()));
    const wanted = create(request, { uid, beginTime: now, endTime: now, rows: meetings });
    const query = call("portix_service", "sendRequestWithParameters", {
      mFunctionName: name,
      mRequestData: toBinary(request, wanted),
    });
    const receiver = { id: Number(room), type: "ChatRoom" };
    const line = call("portix_chatto", "sendMessage", { receiver, chatContent: { content: "Hello" } });

    const ours: number[] = [];
    const baseline: number[] = [];
    for (let round = 0; round < 6; round += 1) {
      // Measured while nothing else runs, just before the flood of the same round.
      const single = await flooder.send({ from: 0, frame: query, expected: 1 });
      let isOver = false;
      const flood = flooder.send({ from: 0, frame: query, expected: queries, times: queries });
      // Sets a flag that the loop below can read between two lines without waiting for the flood
      // itself.
      void flood.then(() => {
        isOver = true;
      });
      const waits: number[] = [];
      // The flag cannot change before the first check, so a round has at least one wait. The last
      // line may end after the flood.
      while (!isOver) waits.push(await members.send({ from: 0, frame: line, expected: 2 }));
      await flood;
      // The first round is a warm-up.
      if (round === 0) continue;
      baseline.push(single);
      // A round gives one value, however many lines fitted into it, so a long flood weighs no more
      // than a short one.
      ours.push(middle(waits));
    }
    report("Chat line beside a flood", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 3 });
  } finally {
    // This also runs when the test fails, and the clients leave before their service stops.
    members.end();
    flooder.end();
    await service.stop();
  }
});
