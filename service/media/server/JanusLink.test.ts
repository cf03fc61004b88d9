import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { type WebSocket, WebSocketServer } from "ws";
import { JanusLink } from "./JanusLink";

type Call = Record<"janus" | "transaction" | "handle_id", string>;

async function linkToFakeJanus(answer: (call: Call, socket: WebSocket) => object): Promise<JanusLink> {
  const server = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  onTestFinished(() => void server.close());
  await once(server, "listening");
  server.on("connection", (socket) =>
    socket.on("message", (data) => {
      const call = JSON.parse(String(data)) as Call;
      socket.send(JSON.stringify({ janus: "success", transaction: call.transaction, ...answer(call, socket) }));
    }),
  );
  const link = await JanusLink.open((server.address() as AddressInfo).port, "");
  onTestFinished(() => link.close());
  return link;
}

test("a connection has ended only when Janus has removed its member, which may be later than its answer", async () => {
  const done: string[] = [];
  const link = await linkToFakeJanus(({ janus, handle_id: sender }, socket) => {
    if (janus === "detach") {
      setTimeout(() => {
        done.push("removed");
        socket.send(JSON.stringify({ janus: "detached", sender }));
      }, 50);
    }
    return { data: { id: 7 } };
  });
  const handle = await link.attach();
  await handle.detach();
  done.push("ended");
  expect(done).toEqual(["removed", "ended"]);
});

test.each([
  ["1.1.2", true],
  ["1.1.4", false],
  ["1.1.10", false],
  ["1.10.0", false],
])("Janus %s mixes up layers: %j", async (version, mixesLayers) => {
  const link = await linkToFakeJanus(({ janus }) =>
    janus === "info" ? { janus: "server_info", version_string: version } : { data: {} },
  );
  expect(link.mixesLayers).toBe(mixesLayers);
});
