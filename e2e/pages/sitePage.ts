import { siteOrigin } from "../../app/platform/address";
import { WebPageFrame } from "../../host/pages/WebPageFrame";

/** Shows one of the product's own pages as the app does. The test answers its calls. */
declare global {
  interface Window {
    /** What the app would answer. With undefined the call stays open. */
    answerCall(method: string, data: unknown): Promise<unknown>;
    hearMessage(channel: string, message: string): void;
    page: WebPageFrame;
  }
}

const address = siteOrigin() + new URLSearchParams(location.search).get("page");
document.body.style.cssText = "margin:0;height:100vh";
window.page = new WebPageFrame(document.body, address, siteOrigin(), {
  async onCall({ method, message }) {
    const { _jscbstub: answer, data } = JSON.parse(String(message));
    const value = await window.answerCall(String(method), data);
    if (value === null) return;
    const envelope = encodeURI(JSON.stringify({ code: 0, data: value }));
    window.page.evaluate(
      `try {${answer}(JSON.parse(decodeURIComponent("${envelope}")).data);delete window.${answer}; } catch(e){};`,
    );
  },
  onMessage: (channel, message) => window.hearMessage(channel, message),
  onLoad: () => {},
});
