import { siteOrigin } from "../../app/platform/address";
import { webViewType } from "../../app/platform/channels/channelNames";
import type { AppSide } from "../../app/platform/channels/Host";
import { isIOS } from "../../app/platform/device/platformKind";
import type { Value } from "../../protocol/values";
import type { ChannelSide, ViewFiller } from "../ChannelSide";
import { WebPageFrame } from "./WebPageFrame";

/** Shows web pages. While a page is open, its view has its own entry in `channels`. */
export function webViews(app: AppSide, channels: Record<string, ChannelSide>): ViewFiller {
  return ({ id, box, params }) => {
    const channel = `${webViewType}_${id}`;
    const tell = (method: string, args: Value) => {
      app.invoke(channel, method, args).catch((error) => console.error(`"${method}" of a web page failed:`, error));
    };
    const messageChannels = new Set(textsOf(params.javascriptChannelNames));
    const page = new WebPageFrame(box, String(params.initialUrl), siteOrigin(), {
      onCall: (call) => tell("jsBridgeMessage", call),
      onMessage(name, message) {
        if (messageChannels.has(name)) tell("javascriptChannelMessage", { channel: name, message });
      },
      onLoad: (url) => tell("onPageFinished", { url }),
    });

    channels[channel] = {
      evaluateJavascript: async ({ value }) => textResult(await page.evaluate(String(value))),
      canGoBack: () => page.canGoBack,
      goBack() {
        page.goBack();
        return null;
      },
      async callH5ByJSBridge({ methodName }) {
        const name = String(methodName);
        if (/^[A-Za-z_$][\w$]*$/.test(name)) await page.evaluate(`${name}()`);
        return null;
      },
    };
    return () => {
      page.close();
      delete channels[channel];
    };
  };
}

/** Android returns the value as JSON, iOS returns a text as it is. */
function textResult(json: string | undefined): string {
  if (json === undefined) return "";
  const value: unknown = JSON.parse(json);
  return isIOS() && typeof value === "string" ? value : json;
}

function textsOf(value: Value | undefined): string[] {
  return Array.isArray(value) ? value.map(String) : [];
}
