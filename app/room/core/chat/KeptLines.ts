import { KVLogger } from "../../../core/log/KVLogger";
import { signedIn } from "../../../core/signedIn";
import { keptChat } from "../../../session/keptLink";
import type { CommonDataModel } from "../state/CommonDataModel";
import { everybody, type KVIMContentBean } from "./KVIMContentBean";

type SaidLine = Omit<KVIMContentBean, "index" | "tipTime">;

/** Whose chat it is. */
interface Owner {
  readonly roomId: string;
  readonly uid: string;
}

interface KeptLine extends SaidLine {
  /** The other person: he may have left before the reload. */
  readonly other?: { readonly uid: string; readonly nick: string; readonly photo: string };
}

/** The owner, then the lines. A number says how many lines the user has seen. */
type Entries = [Owner?, ...(KeptLine | number)[]];

/** Keeps the chat of the open room for a reload of the tab. */
export class KeptLines {
  private readonly owner: Owner;
  private count = 0;
  private seen = 0;

  constructor(private readonly room: CommonDataModel) {
    this.owner = { roomId: room.roomId, uid: signedIn.uid };
  }

  /** Returns the lines from before the reload, and how many of them the user has seen. */
  takeEarlier(): { lines: readonly SaidLine[]; seen: number } {
    const [owner, ...entries] = readEntries();
    // Anybody else who uses the same tab must not see the lines.
    if (owner?.roomId !== this.owner.roomId || owner.uid !== this.owner.uid) return { lines: [], seen: 0 };
    const lines = entries.filter((entry) => typeof entry !== "number");
    for (const { other } of lines) if (other) this.room.members.setUserInfo(other.uid, other);
    return {
      lines: lines.map(({ other: _, ...line }) => line),
      seen: entries.findLast((entry) => typeof entry === "number") ?? 0,
    };
  }

  /** Stores the lines that are new, and how many the user has seen. */
  keep(lines: readonly SaidLine[], seen: number): void {
    if (this.count === 0 && lines.length > 0) keptChat.add(JSON.stringify(this.owner));
    for (const { senderUid, receiverUid, content, timestamp } of lines.slice(this.count)) {
      const uid = senderUid === this.owner.uid ? receiverUid : senderUid;
      const { userName: nick, userPortrait: photo } = this.room.members.profileOf(uid);
      const line: KeptLine = { senderUid, receiverUid, content, timestamp };
      keptChat.add(JSON.stringify(uid === everybody ? line : { ...line, other: { uid, nick, photo } }));
    }
    if (seen !== this.seen) keptChat.add(String(seen));
    this.count = lines.length;
    this.seen = seen;
  }
}

function readEntries(): Entries {
  try {
    return keptChat.takeEarlier().map((text) => JSON.parse(text)) as Entries;
  } catch {
    // The error's message would contain the text.
    KVLogger.logError("The chat from before the reload cannot be read", "KeptLines");
    return [];
  }
}
