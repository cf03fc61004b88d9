/*
 * Runs a small table of operations against a recorded host to check what is sent, what is logged
 * and how failures end. The host records log lines as calls too, on their own channel, so the
 * tests filter by channel or rely on the order.
 */
import { beforeEach, expect, test } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { bridge } from "./bridge";
import { id, number, optional, text } from "./kinds";
import { asNumber, ignored, noAnswer } from "./readers";

const sdk = bridge(
  { channel: "sdk", tag: "Sdk" },
  {
    leave: { reply: ignored },
    join: {
      method: "joinWithParameters",
      args: { room: id, token: text, region: optional(text), tries: (tries = 3) => number(tries) },
      reply: asNumber,
      log: "join room: {room}, region: {region}",
    },
    report: { args: { label: text }, reply: noAnswer },
  },
);

let host = recordingHost();

// A new host for each test, so `host.calls` starts empty.
beforeEach(() => {
  host = recordingHost({ sdk: { leave: 0, joinWithParameters: 4002 }, portixlogger: { info: null, error: null } });
  connectHost(host);
});

test("arguments are sent by name: ids as numbers, defaults filled in, missing ones left out", async () => {
  // The id needs more than 32 bits but is still exact as a number. `region` is not given and stays
  // out of the message, while `tries` becomes 3.
  expect(await sdk.join({ room: "34359738375", token: "secret" })).toBe(4002);
  await sdk.leave();
  expect(host.calls.filter(({ channel }) => channel === "sdk")).toEqual([
    { channel: "sdk", method: "joinWithParameters", args: { room: 34359738375, token: "secret", tries: 3 } },
    { channel: "sdk", method: "leave", args: {} },
  ]);
});

test("the log names only the arguments that its line asks for", async () => {
  await sdk.join({ room: "7", token: "secret" });
  expect(host.calls[0]).toEqual({
    channel: "portixlogger",
    method: "info",
    args: { tag: "Sdk", msg: "join room: 7, region: null" },
  });
});

// The last one is 2 to the power of 53 plus 1, which a number cannot hold exactly.
test.each(["", "12a", "-1", "9007199254740993"])('"%s" is no id and is not sent', async (room) => {
  await expect(sdk.join({ room, token: "" })).rejects.toThrow("is no id");
  expect(host.calls.filter(({ channel }) => channel === "sdk")).toEqual([]);
});

test("a reply of the wrong type rejects the call, without showing the value", async () => {
  connectHost(recordingHost({ sdk: { joinWithParameters: "secret" }, portixlogger: { info: null } }));
  await expect(sdk.join({ room: "7", token: "" })).rejects.toThrow(/^A number belongs where .* "string" came$/);
});

test("a failed report is only logged", async () => {
  // The host has no reply for `report`, so the call fails. `noAnswer` makes it resolve all the
  // same.
  await sdk.report({ label: "pressed" });
  await host.settle();
  expect(host.calls.at(-1)).toMatchObject({ method: "error", args: { tag: "Sdk" } });
});
