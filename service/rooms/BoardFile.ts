import { appendFileSync, existsSync, mkdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fromBinary } from "@bufbuild/protobuf";
import { sizeDelimitedEncode, sizeDelimitedPeek } from "@bufbuild/protobuf/wire";
import { type Notify, NotifySchema } from "../../protocol/generated/whiteboard_pb";

/** Keeps what happens on a room's whiteboard while it runs: a restart of the service loses nothing. */
export class BoardFile {
  private readonly path: string;
  private size = 0;

  constructor(dataFolder: string, room: string) {
    this.path = join(dataFolder, "whiteboards", room);
  }

  /** Another session begins. */
  begin(): void {
    mkdirSync(dirname(this.path), { recursive: true, mode: 0o700 });
    writeFileSync(this.path, "", { mode: 0o600 });
    this.size = 0;
  }

  add(notify: Notify): void {
    const record = sizeDelimitedEncode(NotifySchema, notify);
    try {
      appendFileSync(this.path, record);
    } catch (error) {
      // On a full disk half of it may be there.
      truncateSync(this.path, this.size);
      throw error;
    }
    this.size += record.length;
  }

  /** Everything since the session began. The last one is dropped if the process was killed while it wrote. */
  read(): Notify[] {
    if (!existsSync(this.path)) return [];
    const kept = readFileSync(this.path);
    const notifies: Notify[] = [];
    this.size = 0;
    for (;;) {
      const { size, offset } = sizeDelimitedPeek(kept.subarray(this.size));
      if (size === null || this.size + offset + size > kept.length) break;
      const start = this.size + offset;
      this.size = start + size;
      notifies.push(fromBinary(NotifySchema, kept.subarray(start, this.size)));
    }
    truncateSync(this.path, this.size);
    return notifies;
  }

  remove(): void {
    rmSync(this.path, { force: true });
  }
}
