import { createServer, type IncomingMessage, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, test } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { KVHTTP } from "./KVHTTP";

const answers: Record<string, [status: number, body: string]> = {
  "/token": [200, '{"rescode":0,"token":"secret"}'],
  "/broken": [500, "out of order"],
  "/page": [200, "<html>"],
};
let server: Server;
let origin: string;
let asked: { type: string | undefined; body: string };

beforeAll(async () => {
  server = createServer(async (request: IncomingMessage, response) => {
    asked = { type: request.headers["content-type"], body: await text(request) };
    const [status, body] = answers[request.url ?? ""] ?? [404, ""];
    response.writeHead(status).end(body);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => server.close());

test("JSON is sent and received, and no token is logged", async () => {
  const host = recordingHost({ portixlogger: { info: null } });
  connectHost(host);
  expect(await KVHTTP.post(`${origin}/token`, { token: "old secret" })).toEqual({ rescode: 0, token: "secret" });
  expect(asked).toEqual({ type: "application/json;chartset-utf8", body: '{"token":"old secret"}' });
  await host.settle();
  expect(host.calls).toHaveLength(2);
  expect(JSON.stringify(host.calls)).not.toContain("secret");
});

test("custom headers replace the JSON header, and missing data is sent as an empty object", async () => {
  await KVHTTP.post(`${origin}/token`, undefined, { authorization: "secret" });
  expect(asked).toEqual({ type: "text/plain;charset=UTF-8", body: "{}" });
});

test.each([
  ["a server that refuses", "/broken", { status: 500, message: "out of order" }],
  ["an answer that is not JSON", "/page", { status: undefined }],
])("%s fails the request", async (_, path, error) => {
  await expect(KVHTTP.post(origin + path)).rejects.toMatchObject({ name: "KVHTTPError", ...error });
});

test("an unreachable server fails the request", async () => {
  await expect(KVHTTP.post("http://127.0.0.1:1/")).rejects.toMatchObject({ name: "KVHTTPError" });
});
