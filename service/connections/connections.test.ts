import { expect, test } from "vitest";
import { MeetingService } from "../../protocol/catalogue";
import { startTestService } from "../testing/testService";

test("a call gets one answer, and an unknown one an error of its own", async () => {
  const service = await startTestService();
  const client = await service.connect();
  const answers = [
    client.ask(MeetingService.vmtgMtgmgrGetPresetDoc, {}).then(({ rescode }) => rescode),
    client.call("nowhere", "fly").catch((error) => error.message),
    client.call("portix_service", "sendRequestWithParameters", {
      mFunctionName: "fly",
      mRequestData: new Uint8Array(),
    }),
    client.call("link", "ping"),
  ];
  expect(await Promise.all(answers)).toEqual([0, "fly: missing", expect.objectContaining({ srvResCode: -1 }), {}]);
});
