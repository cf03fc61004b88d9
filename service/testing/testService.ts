import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { MessageInitShape } from "@bufbuild/protobuf";
import { onTestFinished } from "vitest";
import type { RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { defaults, randomKeys, type Settings } from "../ground/settings";
import type { Times } from "../ground/times";
import { startService } from "../startService";
import { addGuest } from "../store/guests";
import { addMeetingNow } from "./addMeetingNow";
import { codeFor } from "./codeFor";
import { type ServiceOnOwnData, startOnOwnData } from "./startOnOwnData";
import { TestClient } from "./TestClient";

type Changes = Partial<Omit<Settings, "times">> & {
  times?: Partial<Times>;
  /** The lines of the file with the forbidden words. */
  forbidden?: readonly string[];
};

export interface TestService extends ServiceOnOwnData {
  /** What the service has written to its log. */
  readonly logged: string[];
  /** A page of the app, over a real socket. */
  connect(device?: string): Promise<TestClient>;
  /** A page on which a user has signed in with the code for his phone. */
  signIn(phoneNum: string, device?: string): Promise<TestClient>;
  /** A page with a guest. */
  guest(device?: string): Promise<TestClient>;
  /** A meeting that has begun, of one hour. */
  meeting(organiser: TestClient, template?: MessageInitShape<typeof RoomTemplateInfoSchema>): string;
  /** The code in the outbox, if there is one. */
  codeFor(to: string, use: number): string | undefined;
}

/** The real service on free ports with a fresh data folder. It ends with the test. */
export async function startTestService({ times, forbidden = [], ...changes }: Changes = {}): Promise<TestService> {
  const keys = randomKeys();
  const logged: string[] = [];
  const service = await startOnOwnData((dataFolder) => {
    const forbiddenWords = join(dataFolder, "forbidden.txt");
    writeFileSync(forbiddenWords, forbidden.join("\n"));
    return startService({
      settings: {
        ...defaults,
        ...keys,
        appOrigin: "http://localhost:0",
        siteOrigin: "http://localhost:0",
        dataFolder,
        forbiddenWords,
        mediaServer: { ...defaults.mediaServer, use: false },
        ...changes,
        times: { ...defaults.times, ...times },
      },
      serveApp: () => (_request, response) => response.writeHead(404).end(),
      log: (line) => logged.push(line),
    });
  });
  onTestFinished(service.stop);
  const { dataFolder } = service;
  const connect = (device = "phone") => TestClient.open(service.appOrigin, device);
  return Object.assign(service, {
    logged,
    connect,
    codeFor: (to: string, use: number) => codeFor(dataFolder, to, use),
    meeting: (organiser: TestClient, template?: MessageInitShape<typeof RoomTemplateInfoSchema>) =>
      addMeetingNow(service.store, organiser.uid, template),
    async signIn(phoneNum: string, device = phoneNum) {
      const client = await connect(device);
      await client.call("portix_acctra", "getSmsWithParameters", { callingCode: "86", phoneNum });
      const verificationCode = codeFor(dataFolder, `0086${phoneNum}`, 1) ?? "";
      const login = { callingCode: "86", phoneNum, verificationCode };
      const { uid, signin } = await client.call("portix_acctra", "smsLoginWithParameters", login);
      return client.as(uid, signin);
    },
    async guest(device = "guest") {
      const client = await connect(device);
      const { uid, token } = addGuest(service.store, device, 60);
      await client.call("portix_acctra", "anonymousLogin", { uid: Number(uid), token });
      return client.as(uid, token, true);
    },
  });
}
