import type { WriteStream } from "node:fs";
import { pipeline } from "node:stream/promises";

type Arriving = NodeJS.ReadableStream | NodeJS.ReadWriteStream;

/**
 * Writes what arrives through these streams into a file, and waits until the file has closed, also after an error. While
 * it was still being opened, nobody could remove it: it would appear later, and stay.
 */
export async function writeArriving(streams: readonly Arriving[], file: WriteStream): Promise<void> {
  const closed = new Promise<void>((resolve) => file.once("close", resolve));
  try {
    await pipeline([...streams, file]);
  } finally {
    await closed;
  }
}
