import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { expect, test } from "vitest";
import { WebSocketServer } from "ws";
import { JanusLink } from "./JanusLink";

test("a connection has ended only when Janus has removed its member, which may be later than its answer", async () => {
  const server = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  await once(server, "listening");
  const done: string[] = [];
  server.on("connection", (socket) =>
    socket.on("message", (data) => {
      const { janus, transaction, handle_id: sender } = JSON.parse(String(data));
      socket.send(JSON.stringify({ janus: "success", transaction, data: { id: 7 } }));
      if (janus !== "detach") return;
      setTimeout(() => {
        done.push("removed");
        socket.send(JSON.stringify({ janus: "detached", sender }));
      }, 50);
    }),
  );
  const link = await JanusLink.open((server.address() as AddressInfo).port, "");
  const handle = await link.attach();
  await handle.detach();
  done.push("ended");
  expect(done).toEqual(["removed", "ended"]);
  link.close();
  server.close();
});
