import { randomBytes } from "node:crypto";

/** Secrets that open one thing, once, and only for a while. A restart forgets them. */
export class Tickets<Purpose> {
  private readonly issued = new Map<string, { purpose: Purpose; ends: number }>();

  constructor(private readonly seconds: number) {}

  issue(purpose: Purpose): string {
    this.forgetEnded();
    const ticket = randomBytes(32).toString("base64url");
    this.issued.set(ticket, { purpose, ends: Date.now() + this.seconds * 1000 });
    return ticket;
  }

  /** What the ticket was issued for. It stays valid. */
  look(ticket: string): Purpose | undefined {
    this.forgetEnded();
    return this.issued.get(ticket)?.purpose;
  }

  /** What the ticket was issued for. It is used up. */
  use(ticket: string): Purpose | undefined {
    const purpose = this.look(ticket);
    this.issued.delete(ticket);
    return purpose;
  }

  /** Ends all tickets whose purpose matches. */
  end(isFor: (purpose: Purpose) => boolean): void {
    for (const [ticket, { purpose }] of this.issued) if (isFor(purpose)) this.issued.delete(ticket);
  }

  /** The oldest tickets come first, and all are valid for the same time. */
  private forgetEnded(): void {
    for (const [ticket, { ends }] of this.issued) {
      if (ends > Date.now()) return;
      this.issued.delete(ticket);
    }
  }
}
