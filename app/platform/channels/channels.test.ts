import { beforeEach, expect, test } from "vitest";
import { connectHost, eventChannel, methodChannel } from "./channels";
import { PlatformError } from "./Host";
import { recordingHost } from "./recordingHost";

const echo = { sdk: { echo: (args: unknown) => args, none: undefined } };
let host = recordingHost(echo);

beforeEach(() => {
  host = recordingHost(echo);
  connectHost(host);
});

test("calls reach the host in order, and only after the caller's synchronous code", async () => {
  const sdk = methodChannel("sdk");
  const replies = Promise.all([sdk.invoke("echo", 1), sdk.invoke("echo", 2), sdk.invoke("none")]);
  expect(host.calls).toEqual([]);
  expect(await replies).toEqual([1, 2, null]);
  expect(host.calls.map(({ method, args }) => [method, args])).toEqual([
    ["echo", 1],
    ["echo", 2],
    ["none", null],
  ]);
});

test("code that awaits a reply runs before the next event arrives", async () => {
  const seen: unknown[] = [];
  host = recordingHost({
    sdk: {
      join: () => {
        queueMicrotask(() =>
          queueMicrotask(() => queueMicrotask(() => queueMicrotask(() => host.emit("events", "later")))),
        );
        return "joined";
      },
    },
  });
  connectHost(host);
  eventChannel("events").listen(null, (event) => seen.push(event));
  seen.push(await methodChannel("sdk").invoke("join"));
  await null;
  seen.push("went on");
  await host.settle();
  expect(seen).toEqual(["joined", "went on", "later"]);
});

test("arguments and replies are copied", async () => {
  const sent = { list: [{ bytes: Uint8Array.of(1) }], missing: undefined };
  const reply = methodChannel("sdk").invoke("echo", sent);
  sent.list[0]?.bytes.set([9]);
  expect(await reply).toEqual({ list: [{ bytes: Uint8Array.of(1) }], missing: null });
});

test.each([
  ["a date", { at: new Date() }, "arguments.at is no plain object"],
  ["NaN", [Number.NaN], "arguments[0] is not a finite number"],
  ["a function", () => 1, "arguments is a function"],
  ["a big integer", 1n, "arguments is a bigint"],
])("%s cannot be sent", async (_, args, message) => {
  await expect(methodChannel("sdk").invoke("echo", args)).rejects.toThrow(message);
  expect(host.calls).toEqual([]);
});

test("a second listener replaces the first, and goes on listening after an error", async () => {
  const seen: string[] = [];
  const events = eventChannel("events");
  const stopFirst = events.listen(null, (event) => seen.push(`first ${event}`));
  const stopSecond = events.listen(
    null,
    (event) => seen.push(`second ${event}`),
    ({ code }) => seen.push(code),
  );
  stopFirst();
  host.emitError("events", new PlatformError("lost", "Gone for a moment"));
  host.emit("events", 1);
  await host.settle();
  stopSecond();
  host.emit("events", 2);
  await host.settle();
  expect(seen).toEqual(["lost", "second 1"]);
});

test("the error for an unknown method names it, on both sides", async () => {
  await expect(methodChannel("sdk").invoke("fly")).rejects.toThrow('No method "fly" on the channel "sdk"');
  await expect(host.callApp("sdk", "pressed")).rejects.toThrow('No method "pressed" on the channel "sdk"');
});

test("the host's calls are answered by the last handler", async () => {
  const sdk = methodChannel("sdk");
  sdk.onCall(() => "old");
  sdk.onCall((method, args) => [method, args]);
  expect(await host.callApp("sdk", "pressed", { at: 1 })).toEqual(["pressed", { at: 1 }]);
});

test("an error of the host reaches the caller with its code and details", async () => {
  connectHost(recordingHost({ sdk: { upload: new PlatformError("refused", "Not now", { after: 3 }) } }));
  await expect(methodChannel("sdk").invoke("upload")).rejects.toMatchObject({ code: "refused", details: { after: 3 } });
});
