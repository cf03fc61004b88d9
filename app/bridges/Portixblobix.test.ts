import { expect, test } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { PlatformError } from "../platform/channels/Host";
import { recordingHost } from "../platform/channels/recordingHost";
import { Portixblobix } from "./Portixblobix";

const picture = { data: Uint8Array.of(1), fileName: "a.jpg", token: "secret", bucket: "kestova", appVersion: "1.0.0" };
const answering = (reply: unknown) => connectHost(recordingHost({ portixblobix: { uploadImage: reply } }));

test.each([
  [undefined, "https://site/kestova/a.jpg"],
  [{ mode: 4, width: 160, height: 160.5 } as const, "https://site/kestova/a.jpg?imageview/4/w/160.0/h/160.5"],
  [{ mode: 5, width: 8, height: 8, dy: 20 } as const, "https://site/kestova/a.jpg?imageview/5/w/8.0/h/8.0/dy/20"],
  [{ mode: 2, width: 8, height: 8, dy: 20 } as const, "https://site/kestova/a.jpg?imageview/2/w/8.0/h/8.0"],
])("the picture in the style %j", async (style, address) => {
  answering("https://site/kestova/a.jpg");
  expect(await Portixblobix.uploadImage(picture, style)).toBe(address);
});

test.each([new PlatformError("upload", "Not now"), null, ""])(
  "an upload answered with %j has failed",
  async (reply) => {
    answering(reply);
    const upload = Portixblobix.uploadImage(picture, { mode: 4, width: 8, height: 8 });
    await expect(upload).rejects.toThrow(/^Unable to uploadImage:./);
  },
);
