import { appendFileSync, existsSync, mkdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fromBinary } from "@bufbuild/protobuf";
import { sizeDelimitedEncode, sizeDelimitedPeek } from "@bufbuild/protobuf/wire";
import { type Notify, NotifySchema } from "../../protocol/generated/whiteboard_pb";

/** Stores the events of a running whiteboard, so that a restart of the service loses nothing. */
export class BoardFile {
  private readonly path: string;
  private size = 0;

  constructor(dataFolder: string, room: string) {
    this.path = join(dataFolder, "whiteboards", room);
  }

  /** Empties the file for a new session. */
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
      // On a full disk, half of the record may have been written.
      truncateSync(this.path, this.size);
      throw error;
    }
    this.size += record.length;
  }

  /** All events of the session. Drops the last one if the process was killed while writing it. */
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
