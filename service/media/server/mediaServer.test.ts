import { createSocket } from "node:dgram";
import { once } from "node:events";
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import type { FromMediaServer } from "../../../protocol/mediaServer";
import type { ValueMap } from "../../../protocol/values";
import { defaults, type MediaServerSettings } from "../../ground/settings";
import { killMediaServer } from "../../testing/killMediaServer";
import { meetingOfThree } from "../../testing/meetingOfThree";
import type { TestClient } from "../../testing/TestClient";
import { startTestService } from "../../testing/testService";
import { isJanusInstalled } from "./JanusProcess";

const testWithJanus = test.skipIf(!isJanusInstalled());

const secrets = [
  "a=ice-ufrag:abcd",
  "a=ice-pwd:abcdefghijklmnopqrstuvwx",
  `a=fingerprint:sha-256 ${Array(32).fill("AB").join(":")}`,
];
const media = (kind: string, codec: string, mid: number) => [
  `m=${kind} 9 UDP/TLS/RTP/SAVPF 96`,
  "c=IN IP4 0.0.0.0",
  ...secrets,
  "a=setup:actpass",
  `a=mid:${mid}`,
  "a=sendonly",
  "a=rtcp-mux",
  `a=rtpmap:96 ${codec}`,
];
const session = ["v=0", "o=- 1 2 IN IP4 127.0.0.1", "s=-", "t=0 0", "a=group:BUNDLE 0 1"];
const offer = [...session, ...media("audio", "opus/48000/2", 0), ...media("video", "VP8/90000", 1), ""].join("\r\n");

function answerTo(sdp: string): string {
  const kept = sdp.split("\r\n").filter((line) => !/^a=(candidate|end-of|ice-|fingerprint|ssrc|msid)/.test(line));
  const turned = kept.map((line) =>
    line.replace("a=sendonly", "a=recvonly").replace("a=setup:actpass", "a=setup:active"),
  );
  return turned.flatMap((line) => (line.startsWith("a=mid:") ? [line, ...secrets] : [line])).join("\r\n");
}

const say = (client: TestClient, data: ValueMap) => client.call("media", "signal", { uid: client.uid, data });

/** Waits for a signal that matches, and returns the last one. */
async function told(client: TestClient, holds: (data: FromMediaServer) => boolean): Promise<FromMediaServer> {
  const heard = () =>
    client.events.flatMap(({ name, data }) => (name === "signal" ? [(data as { data: FromMediaServer }).data] : []));
  await expect.poll(() => heard().some(holds), { timeout: 10_000 }).toBe(true);
  return heard().findLast(holds) as FromMediaServer;
}

async function meetOnServer(settings: Partial<MediaServerSettings> = {}) {
  const meeting = await meetingOfThree({ mediaServer: { ...defaults.mediaServer, ...settings } });
  const { room: roomName, a, b, c } = meeting;
  for (const client of [a, b, c]) {
    const token = client === c ? c.signin : (await client.call("portix_acctra", "getOptWithParameters")).opt;
    await client.call("media", "join", { token: token as string, roomName, uid: client.uid });
  }
  return meeting;
}

async function connect(client: TestClient, name: string): Promise<void> {
  await say(client, { up: name, sdp: offer });
  await told(client, (data) => "up" in data && data.up === name);
  await say(client, { down: name });
  const offered = await told(client, (data) => "down" in data && data.down === name && "sdp" in data);
  await say(client, { down: name, sdp: answerTo((offered as { sdp: string }).sdp) });
}

testWithJanus("a member is told whether others want to see his picture, also after he has come back", async () => {
  const { a, b, c } = await meetOnServer();
  await Promise.all([a, b, c].map((client) => connect(client, "first")));
  await say(a, { wishes: [c.uid, a.uid, "77"], size: 2 });
  await told(c, (data) => "isSeen" in data && data.isSeen);
  await say(a, { wishes: [], size: 2 });
  await told(c, (data) => "isSeen" in data && !data.isSeen);
  await say(a, { wishes: [b.uid], size: 0 });
  await say(b, { wishes: [], size: 2 });
  expect(await told(b, (data) => "isSeen" in data)).toEqual({ isSeen: false });
});

testWithJanus("a member cannot speak to others as the media server", async () => {
  const { a, c } = await meetOnServer();
  const data = { isSeen: false };
  await expect(c.call("media", "signal", { uid: c.uid, to: a.uid, data })).rejects.toThrow("failed");
  expect(a.events).not.toContainEqual({ name: "signal", data: expect.objectContaining({ from: c.uid }) });
});

testWithJanus.each([
  ["dies", ["janus"]],
  ["is killed with its shell", ["janus", "sh"]],
])("when the media server %s, all browsers connect again", async (_, programs) => {
  const { service, a, b } = await meetOnServer();
  await Promise.all([a, b].map((client) => connect(client, "first")));
  killMediaServer(service.dataFolder, programs);
  for (const client of [a, b]) {
    for (const lost of ["up", "down"]) await told(client, (data) => "lost" in data && data.lost === lost);
  }
  await Promise.all([a, b].map((client) => connect(client, "second")));
});

testWithJanus("while all UDP ports are in use, one line in the log names the setting", async () => {
  const socket = createSocket("udp4").bind(0);
  onTestFinished(() => void socket.close());
  await once(socket, "listening");
  const { port } = socket.address();
  const { service, a, b } = await meetOnServer({ udpPorts: `${port}-${port}` });
  for (const client of [a, b]) {
    await say(client, { up: "first", sdp: offer });
    await told(client, (data) => "lost" in data);
  }
  expect(service.logged).toEqual([expect.stringContaining("mediaServer.udpPorts")]);
});

test("if Janus does not start, the log has its last line, and the service starts at once without it", async () => {
  const folder = mkdtempSync(join(tmpdir(), "kestova-janus-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(join(folder, "janus"), "#!/bin/sh\necho Starting\necho No such library >&2\nexit 127\n");
  chmodSync(join(folder, "janus"), 0o755);
  vi.stubEnv("PATH", `${folder}${delimiter}${process.env.PATH}`);
  onTestFinished(() => void vi.unstubAllEnvs());
  const start = performance.now();
  const service = await startTestService({ mediaServer: defaults.mediaServer });
  expect(performance.now() - start).toBeLessThan(5_000);
  expect(service.hasMediaServer).toBe(false);
  expect(service.logged).toEqual(["media: Janus does not start. It last wrote: No such library"]);
});
