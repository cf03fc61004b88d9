import { strFromU8, unzipSync } from "fflate";
import { expect, test } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { files } from "../../platform/storage/files";
import { zipLogs } from "./zipLogs";

test("the archive contains each log under its own name, and is replaced each time", async () => {
  connectHost(recordingHost({ portixlogger: { logFiles: () => files.list("/logs") } }));
  await expect(zipLogs()).rejects.toThrow();

  await files.write("/logs/1.log", "first");
  await files.write("/logs/2.log", "x".repeat(1_000_000));
  await zipLogs();
  await files.remove("/logs/1.log");
  await files.write("/logs/3.log", "third");
  const packed = unzipSync(await files.read(await zipLogs()));
  expect(Object.keys(packed)).toEqual(["2.log", "3.log"]);
  expect(strFromU8(packed["3.log"] ?? new Uint8Array())).toBe("third");
});
