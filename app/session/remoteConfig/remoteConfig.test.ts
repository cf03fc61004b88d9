import { create, toBinary } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GetPresetDocResSchema } from "../../../protocol/generated/meeting_pb";
import { connectHost } from "../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../platform/channels/recordingHost";
import { KVConfaConfigModel } from "./KVConfaConfigModel";
import { UConfigModel } from "./UConfigModel";

let host: RecordingHost;
let answer: { rescode: number; PresetDoc?: string };

beforeEach(() => {
  host = recordingHost({
    portix_service: {
      sendRequestWithParameters: () => ({
        mResCode: 0,
        mResponseData: toBinary(GetPresetDocResSchema, create(GetPresetDocResSchema, answer)),
      }),
    },
    portixtallyo: { reportMetrics: null },
    portixlogger: { info: null, error: null, debug: null },
  });
  connectHost(host);
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test.each([
  ["the service's values are used", [{ islow: 1 }, { meeting_show_time: 60 }], true, 60],
  ["a text in place of a number is ignored", [{ islow: "1" }, { meeting_show_time: "60" }], false, 600],
  ["no answer changes nothing", [undefined, undefined], false, 600],
])("the remote configuration: %s", async (_, configs, isLowDevice, meetingShowTime) => {
  const config = new KVConfaConfigModel();
  config.meetingShowTime = 600;
  const answers = configs.map((found) => JSON.stringify({ configs: found ? [["old", JSON.stringify(found)]] : [] }));
  vi.stubGlobal("navigator", { userAgent: "" });
  vi.stubGlobal("fetch", async () => new Response(answers.shift()));
  await config.queryConfig();
  expect(config).toMatchObject({ isLowDevice, meetingShowTime });
});

test("the texts of invitations are kept if a later document cannot be read", async () => {
  const store = new UConfigModel();
  answer = { rescode: 0, PresetDoc: '{"inviteMeeting":{"isShow":1,"desc":"Come"},"WechatNum":""}' };
  await store.request();
  answer = { rescode: 0, PresetDoc: '{"inviteMeeting":"Come"}' };
  await store.request();
  expect(store.uConfig).toEqual({ inviteMeeting: { desc: "Come" } });
});

test("a failed request is retried eight times, with growing pauses", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const requests = () => host.calls.filter(({ channel }) => channel === "portix_service").length;
  answer = { rescode: 3600099 };
  const store = new UConfigModel();
  await store.request();
  for (let retry = 1; retry <= 8; retry += 1) {
    vi.advanceTimersByTime(retry * 2000 - 1);
    await host.settle();
    expect(requests()).toBe(retry);
    vi.advanceTimersByTime(1);
    await host.settle();
  }
  vi.advanceTimersByTime(100_000);
  await host.settle();
  expect(requests()).toBe(9);
});
