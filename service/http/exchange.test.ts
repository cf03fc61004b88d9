import { once } from "node:events";
import { createReadStream, type ReadStream } from "node:fs";
import { createServer } from "node:http";
import { type AddressInfo, connect } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { serveEndpoints } from "./exchange";

/** A server that sends the file in a request's path. Returns the files that it has opened. */
async function sendFiles() {
  const files: ReadStream[] = [];
  const logged: string[] = [];
  const server = createServer(
    serveEndpoints(
      {},
      {
        origin: "",
        service: { settings: {}, log: (line) => logged.push(line) },
        otherwise({ url = "" }, response) {
          const file = createReadStream(url);
          files.push(file);
          file.pipe(response);
        },
      },
    ),
  );
  await new Promise<void>((resolve) => server.listen(0, resolve));
  onTestFinished(() => {
    server.close();
    server.closeAllConnections();
  });
  return { files, logged, port: (server.address() as AddressInfo).port };
}

test("a file is closed with its page, and a connection has one file open at a time", async () => {
  const { files, port } = await sendFiles();
  const script = connect(port);
  script.pause();
  script.write(`GET ${process.execPath} HTTP/1.1\r\nHost: localhost\r\n\r\n`.repeat(5));
  await expect.poll(() => files[0]?.bytesRead).toBeGreaterThan(0);
  script.destroy();
  await expect.poll(() => files[0]?.closed).toBe(true);
  expect(files).toHaveLength(1);
});

test("a script that sends many requests without waiting for answers is cut off", async () => {
  const { port } = await sendFiles();
  const script = connect(port);
  script.resume();
  script.write(`GET ${import.meta.filename} HTTP/1.1\r\nHost: localhost\r\n\r\n`.repeat(50));
  await once(script, "close");
});

test("a missing file ends its connection, and the service goes on", async () => {
  const { logged, port } = await sendFiles();
  await expect(fetch(`http://localhost:${port}/missing`)).rejects.toThrow();
  expect(logged).toEqual([expect.stringContaining("ENOENT")]);
  expect((await fetch(`http://localhost:${port}${import.meta.filename}`)).status).toBe(200);
});
