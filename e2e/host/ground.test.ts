import { expect, test } from "vitest";
import { newPerson } from "../support/browser";
import { setStage } from "../support/stage";

const stage = setStage();

test("a call that the service rejects fails alone", async () => {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/channels.html`);
  const outcomes = await page.evaluate(async () => {
    const service = window.channels.methodChannel("portix_service");
    const outcome = (call: Promise<unknown>) => call.then(JSON.stringify, (error) => `${error.name}: ${error.message}`);
    return [
      await outcome(service.invoke("fly", {})),
      await outcome(service.invoke("sendRequestWithParameters", { mRequestData: new Uint8Array(2_000_000) })),
      await outcome(
        service.invoke("sendRequestWithParameters", { mFunctionName: "vmtgFly", mRequestData: new Uint8Array() }),
      ),
    ];
  });
  expect(outcomes).toEqual([
    'MissingMethodError: No method "fly" on the channel "portix_service"',
    '{"error":"\\"sendRequestWithParameters\\" carries too much","reqId":0,"sdkResCode":-1,"srvResCode":-1}',
    '{"error":"Unknown function","reqId":0,"sdkResCode":0,"srvResCode":-1}',
  ]);
});

test("an injected script does not run", async () => {
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  await page.evaluate(() => {
    const script = document.createElement("script");
    script.textContent = 'document.title = "Taken over"';
    document.body.append(script);
  });
  expect(await page.title()).toBe("Kestova");
});
