import { once } from "node:events";
import { WebSocket } from "ws";

type Fields = Record<string, unknown>;

/** Janus's answer to a message: data about its room, and an SDP if it is for the browser. */
export interface JanusAnswer {
  data: Fields;
  sdp?: string | undefined;
}

/** Janus refused a request or did not answer. */
export class JanusError extends Error {
  override name = "JanusError";
}

/** All UDP ports of Janus are in use. It tells whoever sends, and does not answer whoever wants to receive. */
export class NoPortError extends JanusError {}
const noPort = "Error setting ICE locally";

/** In milliseconds. Janus ends a session after a minute without a message. */
const times = { answer: 10_000, keepAlive: 20_000 };

/** One WebSocket to Janus, with one session. */
export class JanusLink {
  /** Whether Janus mixes up the temporal layers of a video in several sizes when its viewers change. */
  mixesLayers = false;
  private session: unknown;
  private calls = 0;
  private readonly handles = new Map<unknown, JanusHandle>();
  private readonly waiting = new Map<string, (answer: Fields) => void>();
  private readonly leaving = new Map<unknown, () => void>();
  private readonly keepingAlive: NodeJS.Timeout;

  private constructor(
    private readonly socket: WebSocket,
    private readonly secret: string,
  ) {
    socket.on("message", (data) => {
      const answer = JSON.parse(String(data)) as Fields;
      if (answer.janus === "webrtcup") this.handles.get(answer.sender)?.onUp(true);
      else if (answer.janus === "hangup") this.handles.get(answer.sender)?.onUp(false);
      else if (answer.janus === "detached") this.leaving.get(answer.sender)?.();
      else if (!isInterim(answer)) this.waiting.get(String(answer.transaction))?.(answer);
    });
    this.keepingAlive = setInterval(() => {
      this.ask({ janus: "keepalive" }).catch(() => socket.terminate());
    }, times.keepAlive);
    socket.on("close", () => {
      clearInterval(this.keepingAlive);
      for (const resolve of this.waiting.values()) resolve({ janus: "closed" });
      for (const resolve of this.leaving.values()) resolve();
    });
  }

  static async open(port: number, secret: string): Promise<JanusLink> {
    const socket = new WebSocket(`ws://127.0.0.1:${port}`, "janus-protocol");
    await once(socket, "open");
    socket.on("error", () => socket.terminate());
    const link = new JanusLink(socket, secret);
    const { version_string: version } = await link.ask({ janus: "info" });
    link.mixesLayers = isOlder(String(version), "1.1.4");
    link.session = ((await link.ask({ janus: "create" })).data as Fields).id;
    return link;
  }

  onClose(closed: () => void): void {
    this.socket.on("close", closed);
  }

  close(): void {
    this.socket.terminate();
  }

  /** `onUp` is called when the browser has reached the server, and when it has gone. */
  async attach(onUp = (_isUp: boolean) => {}): Promise<JanusHandle> {
    const { data } = await this.ask({ janus: "attach", plugin: "janus.plugin.videoroom" });
    const { id } = data as Fields;
    const handle = new JanusHandle(this, id, onUp);
    this.handles.set(id, handle);
    return handle;
  }

  /**
   * Ends a connection. Janus answers at once, but the member's uid is free only after the event "detached". Ignores the
   * error if the connection has ended already.
   */
  async detach(id: unknown): Promise<void> {
    this.handles.delete(id);
    let timer: NodeJS.Timeout | undefined;
    const hasLeft = new Promise<void>((resolve) => {
      this.leaving.set(id, resolve);
      timer = setTimeout(resolve, times.answer);
    });
    await this.ask({ janus: "detach", handle_id: id }).then(
      () => hasLeft,
      () => {},
    );
    clearTimeout(timer);
    this.leaving.delete(id);
  }

  async ask(call: Fields): Promise<Fields> {
    this.calls += 1;
    const transaction = `${call.janus} ${this.calls}`;
    const session = this.session === undefined ? {} : { session_id: this.session };
    const answer = await new Promise<Fields>((resolve) => {
      const timer = setTimeout(() => resolve({ janus: "silent" }), times.answer);
      this.waiting.set(transaction, (answer) => {
        clearTimeout(timer);
        resolve(answer);
      });
      this.socket.send(JSON.stringify({ ...call, ...session, transaction, apisecret: this.secret }), (error) => {
        if (error) this.waiting.get(transaction)?.({ janus: "closed" });
      });
    });
    this.waiting.delete(transaction);
    if (!["success", "event", "ack", "server_info"].includes(String(answer.janus))) {
      const { request = call.janus } = (call.body ?? {}) as Fields;
      const fault = (answer.error ?? { reason: answer.janus }) as Fields;
      const hasNoPort = fault.reason === noPort || (request === "join" && answer.janus === "silent");
      throw new (hasNoPort ? NoPortError : JanusError)(`Janus answers "${request}" with "${fault.reason}"`);
    }
    return answer;
  }
}

function isOlder(version: string, other: string): boolean {
  return version.localeCompare(other, "en", { numeric: true }) < 0;
}

/** Janus confirms a message with an "ack" before it answers. */
function isInterim({ janus, transaction }: Fields): boolean {
  return janus === "ack" && String(transaction).startsWith("message");
}

/** Janus's side of one connection of a browser. It takes one message after the other. */
export class JanusHandle {
  constructor(
    private readonly link: JanusLink,
    private readonly id: unknown,
    readonly onUp: (isUp: boolean) => void,
  ) {}

  async say(body: Fields, jsep?: { type: "offer" | "answer"; sdp: string }): Promise<JanusAnswer> {
    const call = { janus: "message", handle_id: this.id, body, ...(jsep ? { jsep } : {}) };
    const answer = await this.link.ask(call);
    const { data = {} } = (answer.plugindata ?? {}) as { data?: Fields };
    if (data.error) throw new JanusError(`Janus answers "${body.request}" with ${data.error_code}: ${data.error}`);
    return { data, sdp: (answer.jsep as { sdp: string } | undefined)?.sdp };
  }

  detach(): Promise<void> {
    return this.link.detach(this.id);
  }
}
