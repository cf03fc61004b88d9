import { isValueMap, type ValueMap } from "../../protocol/values";

/** What one of the product's own pages tells the app. */
export interface PageListener {
  onCall(call: ValueMap): void;
  onMessage(channel: string, message: string): void;
  onLoad(address: string): void;
}

/** In milliseconds. A page that takes longer is not one of the product's own. */
const answerWithin = 1_000;

/** Links must not add to the browser's history: the back key would move this page instead of closing it. */
const keepHistory = `document.addEventListener("click", (event) => {
  const link = event.target.closest?.("a[href]");
  if (!link || link.target || !link.protocol.startsWith("http")) return;
  event.preventDefault();
  location.replace(link.href);
}), [location.href, document.title]`;

/**
 * A web page in a frame. The product's own pages can run scripts for the app and call it; other pages are only shown.
 * Messages from other frames or sites are ignored.
 */
export class WebPageFrame {
  private readonly frame = document.createElement("iframe");
  private readonly waiting = new Map<number, (value: string | undefined) => void>();
  /** The visited addresses. After a link to another site the browser does not reveal the address. */
  private readonly visited: string[] = [];
  private scripts = 0;

  constructor(
    box: HTMLElement,
    address: string,
    private readonly site: string,
    private readonly listener: PageListener,
  ) {
    this.frame.style.cssText = "width:100%;height:100%;border:0";
    // Allows everything except navigating the app itself away.
    this.frame.setAttribute(
      "sandbox",
      "allow-scripts allow-same-origin allow-forms allow-modals allow-popups allow-downloads",
    );
    window.addEventListener("message", this.receive);
    const [, host] = /^https?:\/\/([^/?#]+)/i.exec(address) ?? [];
    if (!host) {
      console.error("Only http and https pages are shown");
      return;
    }
    // For other sites, only the host is known.
    this.frame.title = host;
    this.visited.push(address);
    this.frame.src = address;
    this.frame.addEventListener("load", () => this.loaded());
    box.append(this.frame);
  }

  /** The value as JSON text; undefined for other sites' pages. */
  evaluate(script: string): Promise<string | undefined> {
    if (!this.isOwn) return Promise.resolve(undefined);
    this.scripts += 1;
    const id = this.scripts;
    return new Promise((resolve) => {
      const timer = setTimeout(() => answer(undefined), answerWithin);
      const answer = (value: string | undefined) => {
        clearTimeout(timer);
        this.waiting.delete(id);
        resolve(value);
      };
      this.waiting.set(id, answer);
      this.frame.contentWindow?.postMessage({ t: "eval", id, script }, this.site);
    });
  }

  get canGoBack(): boolean {
    return this.visited.length > 1;
  }

  goBack(): void {
    if (!this.canGoBack) return;
    this.visited.pop();
    this.frame.contentWindow?.location.replace(this.visited.at(-1) as string);
  }

  close(): void {
    window.removeEventListener("message", this.receive);
    this.frame.remove();
  }

  private get isOwn(): boolean {
    return this.visited.at(-1)?.startsWith(`${this.site}/`) ?? false;
  }

  private async loaded(): Promise<void> {
    if (this.isOwn) {
      const answer = await this.evaluate(keepHistory);
      const [address = "", title = ""] = answer === undefined ? [] : (JSON.parse(answer) as string[]);
      if (title) this.frame.title = title;
      if (address !== this.visited.at(-1)) this.visited.push(address);
    }
    this.listener.onLoad(this.visited.at(-1) ?? "");
  }

  private readonly receive = ({ source, origin, data }: MessageEvent): void => {
    if (source !== this.frame.contentWindow || origin !== this.site || !isValueMap(data)) return;
    const { t, id, value, namespace, method, name, message } = data;
    if (t === "value") this.waiting.get(Number(id))?.(String(value));
    else if (t === "channel") this.listener.onMessage(String(name), String(message));
    else if (t === "call") {
      this.listener.onCall({ namespace: String(namespace), method: String(method), message: String(message) });
    }
  };
}
