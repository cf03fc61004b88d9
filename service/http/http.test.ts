import { createCipheriv } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { strToU8, unzipSync, zipSync } from "fflate";
import { expect, test } from "vitest";
import { randomKeys } from "../settings";
import { startTestService, type TestService } from "../testing/testService";

/** Asks as a page of the app does. */
function ask(service: TestService, path: string, options: RequestInit = {}): Promise<Response> {
  return fetch(service.appOrigin + path, { ...options, headers: { Origin: service.appOrigin, ...options.headers } });
}

test("feedback is decrypted, and its archive can be read", async () => {
  const keys = randomKeys();
  const service = await startTestService(keys);
  const report = { appId: "kestova-portix", sign: "", data: { uid: "7", feedback: "很好 — good" } };
  const cipher = createCipheriv("aes-128-cbc", keys.feedbackKey, keys.feedbackVector);
  const form = new FormData();
  form.set("nolvy", cipher.update(JSON.stringify(report), "utf8", "base64") + cipher.final("base64"));
  expect((await ask(service, "/userFeedbackSec", { method: "POST", body: form })).status).toBe(204);
  const archive = zipSync({ "app.log": strToU8("a line") });
  form.set("file", new Blob([archive]), "feedback.zip");
  expect((await ask(service, "/userFeedbackSec", { method: "POST", body: form })).status).toBe(204);

  const kept = service.store.rows<{ report: string; archive: string }>("SELECT report, archive FROM feedback");
  expect(kept.map((row) => JSON.parse(row.report))).toEqual([report, report]);
  const file = join(service.dataFolder, "feedback", kept[1]?.archive ?? "");
  expect(Object.keys(unzipSync(readFileSync(file)))).toEqual(["app.log"]);

  form.set("nolvy", "AAAA");
  expect((await ask(service, "/userFeedbackSec", { method: "POST", body: form })).status).toBe(400);
  expect((await ask(service, "/userFeedbackSec", { method: "POST", body: "nothing" })).status).toBe(400);
  expect(readdirSync(join(service.dataFolder, "feedback"))).toHaveLength(1);
});

test("the app's configuration comes in the form that it reads", async () => {
  const service = await startTestService({ scoreAfter: 60 });
  const found = async (module: string) => {
    // The app sends a type that names no known one.
    const headers = { "Content-Type": "application/json;chartset-utf8" };
    const response = await ask(service, "/configs/httpQuery", {
      method: "POST",
      headers,
      body: JSON.stringify({ module }),
    });
    const { configs } = (await response.json()) as { configs: string[][] };
    return JSON.parse(configs[0]?.at(-1) ?? "");
  };
  expect(await found("vexo")).toEqual({ islow: 0 });
  expect(await found("data")).toEqual({ meeting_show_time: 60 });
});

test("the update text has a part for each language", async () => {
  const service = await startTestService({ updateTexts: { en: "News", zh: "新闻" } });
  const answer = await (await ask(service, "/version")).json();
  expect(answer).toMatchObject({ isForce: false, desc: "lang[zh]\n新闻\nlang[en]\nNews" });
});

test("pages of another origin change nothing", async () => {
  const service = await startTestService();
  const fromSite = { method: "POST", headers: { Origin: service.siteOrigin }, body: "{}" };
  for (const path of ["/configs/httpQuery", "/userFeedbackSec"]) {
    expect((await ask(service, path, fromSite)).status).toBe(403);
  }
});
