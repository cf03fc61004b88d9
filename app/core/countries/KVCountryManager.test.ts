import { expect, test } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { KVCountryManager } from "./KVCountryManager";

test.each([null, ""])("a device that reports %j as its country counts as Chinese", async (reported) => {
  connectHost(recordingHost({ kv_local_plugin: { getCountryCode: reported } }));
  expect(await KVCountryManager.getCountryCode()).toBe("CN");
});

test("a country is found with its calling code and its index in the list", async () => {
  const china = await KVCountryManager.countryModel("CN");
  expect(china).toMatchObject({ phoneCode: "+86", lengths: [11] });
  const list = await KVCountryManager.getCountryList();
  expect(list[china?.index ?? -1]?.cn).toBe("中国");
  expect(await KVCountryManager.countryModel("cn")).toBeUndefined();
});
