import type { Page } from "playwright-core";
import type { TestMeeting } from "../../e2e/support/meeting";
import { decodeAnswerOrEvent } from "../../protocol/frames";
import { type FromMediaServer, PictureSize } from "../../protocol/mediaServer";
import { isValueMap } from "../../protocol/values";
import { TestClient } from "../../service/testing/TestClient";

interface Part {
  /** Whose pictures they see. */
  wishes?: readonly string[];
  /** Whether they are to be seen and heard. */
  sends?: boolean;
}

/** Lets members without an app into a meeting on the media server. Their connections stand on a page of `crowd.html`. */
export async function enterCrowd(
  { page, meeting, origin }: { page: Page; meeting: TestMeeting; origin: string },
  count: number,
  { wishes = [], sends = false }: Part,
): Promise<TestClient[]> {
  const members: TestClient[] = [];
  for (let entered = 0; entered < count; entered += 1) {
    const { uid, token, room: roomName } = meeting.invite();
    const client = await TestClient.open(origin, "crowd");
    const say = (data: object) => client.call("media", "signal", { uid, data: { ...data } });

    const hear = async (signal: FromMediaServer) => {
      if ("up" in signal)
        await page.evaluate(([name, sdp]) => window.crowd.accept(name, sdp), [signal.up, signal.sdp] as const);
      if (!("down" in signal && "sdp" in signal)) return;
      const { down, sdp: offer } = signal;
      await say({
        down,
        sdp: await page.evaluate(([name, sdp]) => window.crowd.answer(name, sdp), [down, offer] as const),
      });
    };
    client.socket.on("message", (text) => {
      const frame = decodeAnswerOrEvent(String(text));
      if (!("ch" in frame) || frame.ch !== "media" || frame.d.broadcastName !== "signal") return;
      const { broadcastData } = frame.d;
      if (isValueMap(broadcastData)) void hear(broadcastData.data as unknown as FromMediaServer);
    });

    await client.call("portix_acctra", "anonymousLogin", { uid: Number(uid), token });
    await client.as(uid, token, true);
    await client.join(roomName);
    const state = { audio: sends, video: sends, width: 640, height: 360, rotation: 0 };
    await client.call("media", "join", { token, roomName, uid, ...state });
    await say({ wishes: [...wishes], size: PictureSize.whole });
    await say({ down: `${uid} down` });
    const up = `${uid} up`;
    if (sends) await say({ up, sdp: await page.evaluate((name) => window.crowd.offer(name), up) });
    members.push(client);
  }
  return members;
}
