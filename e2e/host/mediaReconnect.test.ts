import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { killMediaServer } from "../../service/testing/killMediaServer";
import { cuttableSocket } from "../support/cuttableSocket";
import { onEachWay } from "../support/eachWay";
import { type Member, TestMeeting } from "../support/meeting";
import { setStage } from "../support/stage";

onEachWay((hasMediaServer) => {
  const stage = setStage({ hasMediaServer });
  let members: Member[];
  const lines = new Map<Page, Awaited<ReturnType<typeof cuttableSocket>>>();

  beforeAll(async () => {
    const meeting = new TestMeeting(stage.service);
    const enter = () => meeting.enter(stage.browser, "", async (page) => lines.set(page, await cuttableSocket(page)));
    members = [await enter(), await enter()];
    for (const member of members) {
      await member.page.evaluate(() => window.member.watchFrames());
      await member.join();
    }
    for (const member of members) {
      const others = members.filter((other) => other !== member).map(({ uid }) => uid);
      await member.page.evaluate((uids) => window.member.show([uids]), others);
      for (const uid of others) await member.hears("onRemoteVideoPlay", { uid });
    }
  });

  const endConnection = (page: Page) => page.evaluate(() => window.member.peers.at(-1)?.close());

  async function cutOff(page: Page, meanwhile?: typeof endConnection): Promise<void> {
    const line = lines.get(page);
    await line?.cut();
    await meanwhile?.(page);
    await page.waitForTimeout(5000);
    line?.mend();
  }

  test.each<[string, (pages: Page[]) => unknown]>([
    ["a way to the service that was lost for 5 s", (pages) => Promise.all(pages.map((page) => cutOff(page)))],
    ["the loss of both ways", (pages) => Promise.all(pages.map((page) => cutOff(page, endConnection)))],
    hasMediaServer
      ? ["the end of the media server", () => killMediaServer(stage.service.dataFolder)]
      : ["a connection that ended on one side", ([page]) => page && endConnection(page)],
    ["a restart of the service", () => stage.service.restart()],
  ])("videos return after %s, and nobody seems to have left", async (_, disturb) => {
    const pages = members.map(({ page }) => page);
    const starts = await Promise.all(pages.map((page) => page.evaluate(() => performance.now())));
    await disturb(pages);
    for (const [index, page] of pages.entries()) {
      const start = starts[index] ?? 0;
      const isBack = (since: number) => {
        const { heard, frames, peers } = window.member;
        const status = heard.findLast(({ name }) => name === "onConnectionStatus");
        const picture = performance.now() - (frames.at(-1)?.at ?? 0) < 500;
        const wayBack = status?.data.type === 1 && peers.at(-1)?.connectionState === "connected";
        return wayBack && picture && performance.now() > since + 1000;
      };
      await page.waitForFunction(isBack, start);
      const told = await page.evaluate((since) => window.member.heard.filter(({ at }) => at > since), start);
      expect(told.filter(({ name }) => /User|Stopped/.test(name))).toEqual([]);
    }
  });

  test.skipIf(hasMediaServer)(
    "when the connection between two members breaks on both sides, one of them restarts it",
    async () => {
      const restarts = members.map(({ page }) =>
        page.evaluate(async () => {
          const peer = window.member.peers.at(-1) as RTCPeerConnection;
          let count = 0;
          peer.restartIce = () => {
            count += 1;
            RTCPeerConnection.prototype.restartIce.call(peer);
          };
          Object.defineProperty(peer, "connectionState", { value: "failed", configurable: true });
          peer.onconnectionstatechange?.(new Event("connectionstatechange"));
          Reflect.deleteProperty(peer, "connectionState");
          await new Promise((resolve) => setTimeout(resolve, 1000));
          return count;
        }),
      );
      expect((await Promise.all(restarts)).sort()).toEqual([0, 1]);
    },
  );

  test("a join is retried when its connection breaks", async () => {
    const member = await new TestMeeting(stage.service).enter(stage.browser);
    await member.page.evaluate(() => {
      const { send } = WebSocket.prototype;
      WebSocket.prototype.send = function (frame) {
        if (!String(frame).includes('"ch":"media"')) return send.call(this, frame);
        WebSocket.prototype.send = send;
        this.close(4000);
      };
    });
    await member.join();
  });
});
