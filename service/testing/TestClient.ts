import { randomUUID } from "node:crypto";
import {
  create,
  type DescMessage,
  fromBinary,
  type MessageInitShape,
  type MessageShape,
  toBinary,
} from "@bufbuild/protobuf";
import { WebSocket } from "ws";
import type { ServerFunction } from "../../protocol/catalogue";
import { decodeAnswerOrEvent, type EventFrame, encodeFrame } from "../../protocol/frames";
import { file_broadcast } from "../../protocol/generated/broadcast_pb";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";

type Answer = { r: Value } | { e: { code: string; message: string } };

/** In milliseconds: how long a client waits for an event that should come at once. */
const patience = 10_000;

/** A page of the app, as small as a test needs it. It keeps everything received, in order. */
export class TestClient {
  /** Answers and events, in the order received. */
  readonly received: ({ answer: string } | EventFrame)[] = [];
  /** The signed-in user, and the uid of every request. */
  uid = "0";
  /** The secret that signs in again: an account's or a guest's. */
  signin = "";
  private readonly waiting = new Map<number, { method: string; resolve: (answer: Answer) => void }>();
  private readonly watchers = new Set<() => void>();
  private calls = 0;

  /** The arguments of `resume` that describe the seat. */
  place: ValueMap = {};
  private isGuest = false;
  private lastEvent = 0;
  private epoch: Value = null;

  private constructor(
    readonly socket: WebSocket,
    readonly device: string,
    readonly page: string,
  ) {
    socket.on("message", (data) => this.receive(String(data)));
  }

  /** `address` is the client's IP address, for a service behind a proxy. */
  static async open(origin: string, device: string, page: string = randomUUID(), address = ""): Promise<TestClient> {
    const headers = { origin, "X-Forwarded-For": `192.0.2.1, ${address}` };
    const socket = new WebSocket(`${origin.replace("http", "ws")}/ws`, { headers });
    await new Promise((resolve, reject) => socket.once("open", resolve).once("error", reject));
    const client = new TestClient(socket, device, page);
    client.epoch = (await client.call("link", "hello", { device, page })).epoch ?? null;
    return client;
  }

  /** The same page with a new connection, back in its seat. `answer` is that of `resume`. */
  async back(origin: string): Promise<{ client: TestClient; answer: ValueMap }> {
    const client = await TestClient.open(origin, this.device, this.page);
    if (this.isGuest)
      await client.call("portix_acctra", "anonymousLogin", { uid: Number(this.uid), token: this.signin });
    else await client.call("portix_acctra", "autoLoginWithParameters", { signin: this.signin });
    await client.as(this.uid, this.signin, this.isGuest);
    client.place = this.place;
    const { epoch, lastEvent: after } = this;
    return { client, answer: await client.call("link", "resume", { ...this.place, epoch, after }) };
  }

  /** Uses this uid from now on and opens its chat, as the app does after every sign-in. */
  async as(uid: unknown, signin: unknown, isGuest = false): Promise<this> {
    this.isGuest = isGuest;
    this.uid = String(uid);
    this.signin = String(signin);
    await this.call("portix_chatto", "open", { uid: Number(uid), region: "cn", token: "", tags: [] });
    return this;
  }

  /** Joins and subscribes to the room's pushes, as the app does. Returns the code of the join. */
  async join(room: string, extra: ValueMap = {}): Promise<unknown> {
    const chatRoomId = Number(room);
    const { code } = await this.call("portix_chatto", "joinChatRoom", { chatRoomId, extra });
    if (code === 0) {
      const groups = [{ mGrpType: 1, mGrpId: chatRoomId }];
      await this.call("portix_service", "subscribeBroadcastWithParameters", { mUserGrps: groups });
      this.place = { chatRoomId, extra, groups };
    }
    return code;
  }

  /** Calls a method and returns its reply. Rejects if the service cannot handle the call. */
  async call(ch: string, m: string, a: ValueMap = {}): Promise<ValueMap> {
    this.calls += 1;
    const id = this.calls;
    this.socket.send(encodeFrame({ id, ch, m, a }));
    const answer = await new Promise<Answer>((resolve) => this.waiting.set(id, { method: m, resolve }));
    if ("e" in answer) throw new Error(`${m}: ${answer.e.code}`);
    return isValueMap(answer.r) ? answer.r : {};
  }

  /** Calls a server function with the client's own uid. For a new meeting, `mBusinessContext` is the form's key. */
  async ask<Request extends DescMessage, Response extends DescMessage>(
    { name, request, response }: ServerFunction<Request, Response>,
    fields: MessageInitShape<Request>,
    mBusinessContext = "",
  ): Promise<MessageShape<Response>> {
    const own = "uid" in request.field ? { uid: this.uid } : {};
    const message = create(request, { ...own, ...(fields as object) } as MessageInitShape<Request>);
    const reply = await this.call("portix_service", "sendRequestWithParameters", {
      mFunctionName: name,
      mRequestData: toBinary(request, message),
      mBusinessContext,
    });
    if (reply.error) throw new Error(`${name}: ${reply.error}`);
    return fromBinary(response, reply.mResponseData as Uint8Array);
  }

  /** The events received so far in a short form: the name of the push or event with its data. */
  get events(): { name: string; data: unknown }[] {
    return this.received.flatMap((frame) => ("answer" in frame ? [] : [shortForm(frame)]));
  }

  /** Waits for an event that has come or will come. */
  async event(name: string, holds: (data: Record<string, unknown>) => boolean = () => true): Promise<unknown> {
    const found = () =>
      this.events.find((event) => event.name === name && holds(event.data as Record<string, unknown>));
    await this.until(() => found() !== undefined, name);
    return found()?.data;
  }

  /** Breaks the connection without closing it, as a lost network does. */
  async cut(): Promise<void> {
    this.socket.terminate();
    await this.closed();
  }

  /** Closes the connection as a browser does when its page is closed or reloaded. */
  async close(): Promise<void> {
    this.socket.close(1001);
    await this.closed();
  }

  private async closed(): Promise<void> {
    if (this.socket.readyState !== WebSocket.CLOSED) await new Promise((resolve) => this.socket.once("close", resolve));
  }

  private async until(holds: () => boolean, what: string): Promise<void> {
    if (holds()) return;
    await new Promise<void>((resolve, reject) => {
      const seen = this.events.map(({ name }) => name).join(", ");
      const tooLate = setTimeout(() => reject(new Error(`No ${what}. Received: ${seen}`)), patience);
      const watch = () => {
        if (!holds()) return;
        clearTimeout(tooLate);
        this.watchers.delete(watch);
        resolve();
      };
      this.watchers.add(watch);
    });
  }

  private receive(text: string): void {
    const frame = decodeAnswerOrEvent(text);
    if ("id" in frame) {
      const call = this.waiting.get(frame.id);
      this.waiting.delete(frame.id);
      this.received.push({ answer: call?.method ?? `an answer to no call: ${frame.id}` });
      call?.resolve(frame);
    } else {
      this.received.push(frame);
      this.lastEvent = frame.n ?? this.lastEvent;
    }
    for (const watch of [...this.watchers]) watch();
  }
}

function shortForm({ d }: EventFrame): { name: string; data: unknown } {
  const data = d.broadcastData as ValueMap;
  if (d.broadcastName !== "portix_service_broad_pushdata") {
    return { name: String(d.methodName ?? d.broadcastName), data };
  }
  const schema = file_broadcast.messages.find(({ name }) => name === data.function) as DescMessage;
  const { $typeName, ...fields } = fromBinary(schema, data.data as Uint8Array);
  return { name: String(data.function), data: fields };
}
