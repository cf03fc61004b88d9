import { isValueMap, type Value, type ValueMap } from "../../../protocol/values";
import { asMap, asText } from "../../bridges/wire/readers";
import { KVLogger } from "../../core/log/KVLogger";
import { webViewType } from "../../platform/channels/channelNames";
import { type MethodChannel, methodChannel } from "../../platform/channels/channels";
import { isIOS } from "../../platform/device/platformKind";

/** One thing that a page can ask of the app. Some answer later, others never. */
export type BridgeMethod = (message: string, answer: (data?: string | number) => void) => unknown;

export interface PageListener {
  /** What the page may call, by namespace and method. */
  readonly namespaces: Record<string, Record<string, BridgeMethod>>;
  /** Where the page may post texts, by name. */
  readonly channels: Record<string, (message: string) => void>;
  onPageFinished(): void;
}

const tag = "WebView";

/** Controls the page in a web view and answers its calls. The host connects only the product's own pages. */
export class WebViewController {
  private readonly view: MethodChannel;

  constructor(
    viewId: number,
    private readonly listener: PageListener,
  ) {
    this.view = methodChannel(`${webViewType}_${viewId}`);
    this.view.onCall((method, args) => this.hear(method, args));
  }

  /** A script's result. Where it is no text, it comes as JSON. */
  async evaluateJavascript(script: string): Promise<string> {
    const result = asText(await this.view.invoke("evaluateJavascript", script));
    // Android gives all results as JSON.
    const value: unknown = isIOS() || !result ? result : JSON.parse(result);
    return typeof value === "string" ? value : result;
  }

  async canGoBack(): Promise<boolean> {
    return (await this.view.invoke("canGoBack")) === true;
  }

  async goBack(): Promise<void> {
    await this.view.invoke("goBack");
  }

  /** Calls a function of the page. */
  async callH5ByJSBridge(methodName: string): Promise<void> {
    await this.view.invoke("callH5ByJSBridge", { methodName });
  }

  private hear(method: string, args: Value): void {
    if (method === "jsBridgeMessage") this.answerCall(asMap(args));
    else if (method === "onPageFinished") this.listener.onPageFinished();
    else if (method === "javascriptChannelMessage") {
      const { channel, message } = asMap(args);
      memberOf(this.listener.channels, channel)?.(asText(message));
    }
  }

  private answerCall({ namespace, method, message }: ValueMap): void {
    const called = memberOf(memberOf(this.listener.namespaces, namespace) ?? {}, method);
    const { _jscbstub: callback, data = null } = asMap(JSON.parse(asText(message)));
    const given = isValueMap(data) ? JSON.stringify(data) : data;
    if (!called || typeof given !== "string") {
      KVLogger.logInfo(`A page called ${namespace}.${method}, which is not there or takes no such data`, tag);
      return;
    }
    called(given, (answer) => this.reply(callback, answer));
  }

  /** Passes the answer to the callback that the page made for it, and deletes that callback. */
  private reply(callback: Value | undefined, data: string | number | undefined): void {
    // It becomes part of a script, so only a plain name is allowed.
    if (typeof callback !== "string" || !/^[A-Za-z_$][\w$]*$/.test(callback)) return;
    const envelope = encodeURI(JSON.stringify({ code: 0, data }));
    const script = `try {${callback}(JSON.parse(decodeURIComponent("${envelope}")).data);delete window.${callback}; } catch(e){};`;
    this.evaluateJavascript(script).catch((error) => KVLogger.logInfo(`An answer did not arrive: ${error}`, tag));
  }
}

function memberOf<T>(members: Record<string, T>, name: Value | undefined): T | undefined {
  return typeof name === "string" && Object.hasOwn(members, name) ? members[name] : undefined;
}
