import { spawn } from "node:child_process";
import { once } from "node:events";
import { text } from "node:stream/consumers";
import { expect, test } from "vitest";

test("the service goes on when the program that reads its log has ended", async () => {
  const script = `
    import { consoleLog, outliveFailures } from "${import.meta.dirname}/log.ts";
    let failures = 0;
    outliveFailures();
    process.on("uncaughtException", () => (failures += 1));
    setInterval(() => consoleLog("a line"), 10);
    setTimeout(() => process.stderr.write(String(failures), () => process.exit()), 300);`;
  const service = spawn(process.execPath, ["--import", "tsx", "--input-type", "module", "--eval", script]);
  const told = text(service.stderr);
  await once(service.stdout, "data");
  service.stdout.destroy();
  expect(await told).toBe("0");
});
