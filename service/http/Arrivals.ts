import type { IncomingMessage } from "node:http";
import { mostSilent } from "../proofs/mostSilent";

/** Limits the uploads of each sender at one time. A new upload replaces the one that has been silent longest. */
export class Arrivals {
  private readonly underWay = new Set<{ request: IncomingMessage; sender: string; heard: number }>();

  constructor(private readonly places: number) {}

  /** `read` reads the request's body, and must start at once. */
  async receive<Result>(request: IncomingMessage, sender: string, read: () => Promise<Result>): Promise<Result> {
    const others = [...this.underWay].filter((other) => other.sender === sender && !other.request.destroyed);
    if (others.length >= this.places) mostSilent(others)?.request.destroy();
    const arrival = { request, sender, heard: performance.now() };
    this.underWay.add(arrival);
    request.on("data", () => {
      arrival.heard = performance.now();
    });
    try {
      return await read();
    } finally {
      this.underWay.delete(arrival);
    }
  }
}
