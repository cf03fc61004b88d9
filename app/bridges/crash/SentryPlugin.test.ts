import { afterEach, expect, test, vi } from "vitest";
import { SentryPlugin } from "./SentryPlugin";

const fetched = vi.fn<typeof fetch>();
vi.stubGlobal("fetch", fetched);

afterEach(() => fetched.mockReset());

test("reporting an error before init does not fail", async () => {
  expect(await SentryPlugin.reportError(new Error("early"))).toBe(false);
});

test("errors go to the first service that was set, with their severity", async () => {
  SentryPlugin.init({ dsn: "https://key@errors.example.org/1", platform: "Android", release: "1.0.0" });
  SentryPlugin.init({ dsn: "https://key@other.example.org/1" });
  fetched.mockImplementation(async () => new Response("{}"));
  expect(await SentryPlugin.reportError(new TypeError("no page"))).toBe(true);
  expect(await SentryPlugin.reportError("an error in lower case")).toBe(true);
  const sent = fetched.mock.calls.map(([address, request]) => [new URL(String(address)).host, String(request?.body)]);
  expect(sent).toEqual([
    ["errors.example.org", expect.stringMatching(/"level":"fatal".*"release":"1.0.0".*"platform":"Android"/)],
    ["errors.example.org", expect.stringContaining('"level":"error"')],
  ]);
});

test.each([
  ["refuses", async () => new Response("", { status: 400 })],
  ["cannot be reached", () => Promise.reject(new TypeError("offline"))],
])("reporting does not fail when the service %s", async (_, answer) => {
  fetched.mockImplementation(answer);
  expect(await SentryPlugin.reportError(new Error("late"))).toBe(false);
});
