import { signedIn } from "../../../core/signedIn";
import { TabText } from "../../../platform/storage/TabText";
import type { KVIMContentBean } from "./KVIMContentBean";

/** Stored instead of the user's own uid: after a reload, a guest has another one. */
const own = "own";

/** The chat of the open room, for a reload of the tab: the service does not store it. */
export class KeptLines {
  private readonly kept = new TabText("chat");
  /** Another user may sign in to the same tab later. He must not see these lines. */
  private readonly owner: string;

  constructor(roomId: string) {
    this.owner = `${roomId} ${signedIn.isAnonymous ? "guest" : signedIn.uid}`;
  }

  read(): KVIMContentBean[] {
    const { owner, lines } = JSON.parse(this.kept.text || "{}", (key, value) =>
      key.endsWith("Uid") && value === own ? signedIn.uid : value,
    );
    return owner === this.owner ? lines : [];
  }

  write(lines: readonly KVIMContentBean[]): void {
    this.kept.text = JSON.stringify({ owner: this.owner, lines }, (key, value) =>
      key.endsWith("Uid") && value === signedIn.uid ? own : value,
    );
  }

  forget(): void {
    this.kept.text = "";
  }
}
