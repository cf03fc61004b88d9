import { connect, createServer, type Socket } from "node:net";
import { setTimeout as pause } from "node:timers/promises";

/** A proxy before a server on this machine. Each direction takes `delay` milliseconds. Returns its port. */
export async function slowLine(port: number, delay: number): Promise<number> {
  const proxy = createServer((near) => {
    const far = connect(port, "localhost");
    passOn(near, far, delay);
    passOn(far, near, delay);
  });
  await new Promise<void>((resolve) => proxy.unref().listen(0, "127.0.0.1", resolve));
  return (proxy.address() as { port: number }).port;
}

function passOn(from: Socket, to: Socket, delay: number): void {
  from.setNoDelay();
  from.on("data", async (bytes) => {
    await pause(delay);
    to.write(bytes);
  });
  from.on("error", () => to.destroy());
  from.on("close", async () => {
    await pause(delay);
    to.end();
  });
}
