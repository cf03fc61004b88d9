import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { MessageInitShape } from "@bufbuild/protobuf";
import { onTestFinished } from "vitest";
import type { RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { defaults, randomKeys, type Settings } from "../settings";
import { type RunningService, startService } from "../startService";
import { clockAt, timeText } from "../store/clock";
import { addGuest } from "../store/guests";
import { addMeeting } from "../store/meetings";
import type { Times } from "../times";
import { codeFor } from "./codeFor";
import { TestClient } from "./TestClient";

type Changes = Partial<Omit<Settings, "times">> & { times?: Partial<Times> };

export interface TestService extends RunningService {
  readonly dataFolder: string;
  /** What the service has written to its log. */
  readonly logged: string[];
  /** A page of the app, over a real socket. */
  connect(device?: string): Promise<TestClient>;
  /** A page on which somebody has signed in by the code for his phone. */
  signIn(phoneNum: string, device?: string): Promise<TestClient>;
  /** A page with a guest. */
  guest(device?: string): Promise<TestClient>;
  /** A meeting that has begun, of one hour. */
  meeting(organiser: TestClient, template?: MessageInitShape<typeof RoomTemplateInfoSchema>): string;
  /** The code in the outbox, if one is under way. */
  codeFor(to: string, use: number): string | undefined;
  /** Stops the service and starts it again on the same data. */
  restart(): Promise<void>;
}

/** The real service on free ports with a fresh data folder. It ends with the test. */
export async function startTestService({ times, ...changes }: Changes = {}): Promise<TestService> {
  const dataFolder = mkdtempSync(join(tmpdir(), "kestova-service-"));
  const settings: Settings = {
    ...defaults,
    ...randomKeys(),
    appOrigin: "http://localhost:0",
    siteOrigin: "http://localhost:0",
    dataFolder,
    ...changes,
    times: { ...defaults.times, ...times },
  };
  const logged: string[] = [];
  const start = () =>
    startService({
      settings,
      serveApp: () => (_request, response) => response.writeHead(404).end(),
      log: (line) => logged.push(line),
    });
  let running = await start();
  const connect = (device = "phone") => TestClient.open(running.appOrigin, device);
  onTestFinished(async () => {
    await running.stop();
    rmSync(dataFolder, { recursive: true, force: true });
  });
  return {
    dataFolder,
    logged,
    get appOrigin() {
      return running.appOrigin;
    },
    get siteOrigin() {
      return running.siteOrigin;
    },
    get store() {
      return running.store;
    },
    stop: () => running.stop(),
    async restart() {
      await running.stop();
      running = await start();
    },
    connect,
    codeFor: (to, use) => codeFor(dataFolder, to, use),
    meeting(organiser, template) {
      const begin = timeText(clockAt(Date.now()));
      const plan = { organiser: organiser.uid, title: "Today", begin, duration: 3600, timeZone: "", cycle: 0, live: 0 };
      const allowed = { maxmember: 100, roomTemplateAuthority: 16, roomTemplateStatus: 15 };
      return addMeeting(running.store, { ...plan, instant: 0 }, { ...allowed, ...template }).number;
    },
    async signIn(phoneNum, device = phoneNum) {
      const client = await connect(device);
      await client.call("portix_acctra", "getSmsWithParameters", { callingCode: "86", phoneNum });
      const verificationCode = codeFor(dataFolder, `0086${phoneNum}`, 1) ?? "";
      const login = { callingCode: "86", phoneNum, verificationCode };
      const { uid, signin } = await client.call("portix_acctra", "smsLoginWithParameters", login);
      return client.as(uid, signin);
    },
    async guest(device = "guest") {
      const client = await connect(device);
      const { uid, token } = addGuest(running.store, device, 60);
      await client.call("portix_acctra", "anonymousLogin", { uid: Number(uid), token });
      return client.as(uid, token, true);
    },
  };
}
