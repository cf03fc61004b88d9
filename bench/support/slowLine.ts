import { connect, createServer, type Socket } from "node:net";
import { setTimeout as pause } from "node:timers/promises";

/** In bytes. */
const packetSize = 1400;

/**
 * A proxy before a server on this machine. Each direction takes `delay` milliseconds. All connections share the
 * bandwidth to the browser. Returns its port.
 */
export async function slowLine(port: number, delay: number, kbitPerSecond = Number.POSITIVE_INFINITY): Promise<number> {
  let freeAt = 0;
  /** Packets leave one by one, so connections take turns. */
  const leave = async (bytes: number) => {
    freeAt = Math.max(freeAt, performance.now()) + (8 * bytes) / kbitPerSecond;
    await pause(freeAt - performance.now());
  };
  const proxy = createServer((near) => {
    const far = connect(port, "localhost");
    void passOn(near, far, delay);
    void passOn(far, near, delay, kbitPerSecond < Number.POSITIVE_INFINITY ? leave : undefined);
  });
  await new Promise<void>((resolve) => proxy.unref().listen(0, "127.0.0.1", resolve));
  return (proxy.address() as { port: number }).port;
}

async function passOn(from: Socket, to: Socket, delay: number, leave?: (bytes: number) => Promise<void>) {
  from.setNoDelay();
  from.on("error", () => to.destroy());
  try {
    for await (const data of from as AsyncIterable<Buffer>) {
      const size = leave ? packetSize : data.length;
      for (let start = 0; start < data.length; start += size) {
        const packet = data.subarray(start, start + size);
        await leave?.(packet.length);
        setTimeout(() => to.write(packet), delay);
      }
    }
    setTimeout(() => to.end(), delay);
  } catch {
    // The listener above has ended the other side.
  }
}
