/*
 * Fills a meeting with watching members that have no app of their own. Each has its own
 * `TestClient` for the calls, while one shared page answers the media server's offers for all of
 * them. Offers arrive as events on the client's socket, go through the page and return as signals.
 */
import type { Page } from "playwright-core";
import type { TestMeeting } from "../../e2e/support/meeting";
import { decodeAnswerOrEvent } from "../../protocol/frames";
import { type FromMediaServer, PictureSize } from "../../protocol/mediaServer";
import { isValueMap } from "../../protocol/values";
import { TestClient } from "../../service/testing/TestClient";

/** Adds members without an app to a meeting on the media server. They only watch, all on one page of `crowd.html`. */
export async function enterCrowd(
  { page, meeting, origin }: { page: Page; meeting: TestMeeting; origin: string },
  count: number,
  wishes: readonly string[] = [],
): Promise<void> {
  for (let entered = 0; entered < count; entered += 1) {
    const { uid, token, room: roomName } = meeting.invite();
    const client = await TestClient.open(origin, "crowd");
    // Spreading makes a plain object of the signal before it goes out as a value.
    const say = (data: object) => client.call("media", "signal", { uid, data: { ...data } });

    const hear = async (signal: FromMediaServer) => {
      // Other signals need no answer here; only an offer has both a name and an `sdp`.
      if (!("down" in signal && "sdp" in signal)) return;
      const offer = [signal.down, signal.sdp] as const;
      await say({
        down: signal.down,
        sdp: await page.evaluate(([name, sdp]) => window.crowd.answer(name, sdp), offer),
      });
    };
    // Listens before the client joins, so that no early offer is missed.
    client.socket.on("message", (text) => {
      const frame = decodeAnswerOrEvent(String(text));
      if (!("ch" in frame) || frame.ch !== "media" || frame.d.broadcastName !== "signal") return;
      const { broadcastData } = frame.d;
      // Not awaited, so `enterCrowd` can return before the last offers are answered.
      if (isValueMap(broadcastData)) void hear(broadcastData.data as unknown as FromMediaServer);
    });

    await client.call("portix_acctra", "anonymousLogin", { uid: Number(uid), token });
    await client.as(uid, token, true);
    await client.join(roomName);
    await client.call("media", "join", { token, roomName, uid });
    await say({ wishes: [...wishes], size: PictureSize.whole });
    // The uid keeps the names apart, since the connections of all members live in the same page.
    await say({ down: `${uid} down` });
  }
}
