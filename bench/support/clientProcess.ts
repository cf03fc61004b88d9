import { once } from "node:events";
import { WebSocket } from "ws";

/**
 * Many clients in a separate process, so that they don't slow down the measured server. They count what they receive
 * without reading it. `startClients` starts and controls this process.
 */
const sockets: WebSocket[] = [];
let received = 0;
let enough: { count: number; reached: () => void } | undefined;

const orders = {
  async open({ address, origin, count }: { address: string; origin: string; count: number }) {
    for (let opened = 0; opened < count; opened += 1) {
      const socket = new WebSocket(address, { headers: { origin } });
      socket.on("message", () => {
        received += 1;
        if (enough && received >= enough.count) enough.reached();
      });
      await once(socket, "open");
      sockets.push(socket);
    }
  },

  /**
   * Sends a frame from one client `times` times. Returns the milliseconds until all clients together have received
   * `expected` frames.
   */
  async send({ from, frame, expected, times = 1 }: { from: number; frame: string; expected: number; times?: number }) {
    received = 0;
    const all = new Promise<void>((reached) => {
      enough = { count: expected, reached };
    });
    const start = performance.now();
    for (let sent = 0; sent < times; sent += 1) sockets[from]?.send(frame);
    await all;
    return performance.now() - start;
  },

  async close() {
    for (const socket of sockets.splice(0)) {
      socket.close();
      await once(socket, "close");
    }
  },
};

export type Orders = typeof orders;

process.on("message", async ({ order, args }: { order: keyof Orders; args: never }) => {
  process.send?.((await orders[order](args)) ?? 0);
});
