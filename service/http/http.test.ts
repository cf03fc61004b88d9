import { createCipheriv } from "node:crypto";
import { once } from "node:events";
import { readdirSync, readFileSync } from "node:fs";
import { request } from "node:http";
import { connect } from "node:net";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { strToU8, unzipSync, zipSync } from "fflate";
import { expect, onTestFinished, test, vi } from "vitest";
import { UserGroup } from "../../protocol/catalogue";
import { tryLater } from "../../protocol/tryLater";
import { randomKeys } from "../ground/settings";
import { seed } from "../seed";
import { startTestService, type TestService } from "../testing/testService";

/** The beginning of a PNG with these numbers of pixels. */
const pngOf = (width: number, height: number) => {
  const size = Buffer.alloc(8);
  size.writeUInt32BE(width);
  size.writeUInt32BE(height, 4);
  return Buffer.concat([Buffer.from("\x89PNG\r\n\x1a\n\0\0\0\rIHDR", "latin1"), size]);
};
const png = pngOf(1, 1);

/** Asks as a page of the app does. */
function ask(service: TestService, path: string, options: RequestInit = {}): Promise<Response> {
  return fetch(service.appOrigin + path, { ...options, headers: { Origin: service.appOrigin, ...options.headers } });
}

const keys = randomKeys();
const report = { appId: "kestova-portix", sign: "", data: { uid: "7", feedback: "很好 — good" } };

function feedbackForm(): FormData {
  const cipher = createCipheriv("aes-128-cbc", keys.feedbackKey, keys.feedbackVector);
  const form = new FormData();
  form.set("nolvy", cipher.update(JSON.stringify(report), "utf8", "base64") + cipher.final("base64"));
  return form;
}

test("feedback is decrypted, and its archive can be read", async () => {
  const service = await startTestService(keys);
  const form = feedbackForm();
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

test("the ratings of a whole class are kept, and few of its logs, though all arrive slowly at once", async () => {
  const service = await startTestService(keys);
  const form = feedbackForm();
  form.set("file", new Blob(["x".repeat(1000)]), "feedback.zip");
  const whole = new Response(form);
  const headers = { Origin: service.appOrigin, "Content-Type": whole.headers.get("Content-Type") ?? "" };
  const body = Buffer.from(await whole.arrayBuffer());
  const uploads = Array.from({ length: 40 }, () =>
    request(`${service.appOrigin}/userFeedbackSec`, { method: "POST", headers }),
  );
  const answers = uploads.map((upload) => once(upload, "response"));
  for (const upload of uploads) upload.write(body.subarray(0, -500));
  const logs = () => readdirSync(join(service.dataFolder, "feedback"));
  await expect.poll(logs).toHaveLength(5);
  for (const upload of uploads) upload.end(body.subarray(-500));
  for (const [{ statusCode }] of await Promise.all(answers)) expect(statusCode).toBe(204);
  expect(service.store.rows("SELECT id FROM feedback")).toHaveLength(40);
  expect(logs()).toHaveLength(5);
});

test("whoever sends logs again and again replaces only his own ones", async () => {
  const service = await startTestService(keys);
  const logs = () => service.store.rows<{ archive: string }>("SELECT archive FROM feedback WHERE archive <> ''");
  for (let sent = 0; sent < 20; sent += 1) {
    service.store.run("INSERT INTO feedback (received, report, archive) VALUES (0, '{}', ?)", `${sent}.zip`);
  }
  const form = feedbackForm();
  form.set("file", new Blob(["x"]), "feedback.zip");
  const clock = vi.spyOn(performance, "now");
  onTestFinished(() => clock.mockRestore());
  for (let hours = 0; hours < 12; hours += 1) {
    clock.mockReturnValue(hours * 3_600_000);
    expect((await ask(service, "/userFeedbackSec", { method: "POST", body: form })).status).toBe(204);
  }
  expect(logs().filter(({ archive }) => archive.length < 10)).toHaveLength(15);
  expect(logs()).toHaveLength(20);
});

test("an interrupted feedback upload leaves nothing behind, and the service goes on", async () => {
  const service = await startTestService();
  const head = '--x\r\nContent-Disposition: form-data; name="file"; filename="a.zip"\r\n\r\n';
  const headers = { "Content-Type": "multipart/form-data; boundary=x" };
  const cutShort = { method: "POST", headers, body: `${head}half a file` };
  expect((await ask(service, "/userFeedbackSec", cutShort)).status).toBe(400);

  const { hostname, port } = new URL(service.appOrigin);
  const socket = connect(Number(port), hostname);
  const lines = [`Host: ${hostname}`, `Origin: ${service.appOrigin}`, `Content-Type: ${headers["Content-Type"]}`];
  socket.write(`POST /userFeedbackSec HTTP/1.1\r\n${lines.join("\r\n")}\r\nContent-Length: 9999\r\n\r\n${head}half`);
  const kept = () =>
    readdirSync(service.dataFolder, { recursive: true }).filter((name) => String(name).includes(".zip"));
  await expect.poll(kept).toHaveLength(1);
  socket.destroy();
  await expect.poll(kept).toHaveLength(0);
  expect((await ask(service, "/version")).status).toBe(200);
});

test("the app's configuration has the format that the app reads", async () => {
  const service = await startTestService({ scoreAfter: 60 });
  const found = async (module: string) => {
    // The app sends this invalid content type.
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

test("a request that is refused while it arrives does not end the service", async () => {
  const service = await startTestService();
  const body = "x".repeat(200_000);
  expect((await ask(service, "/request-uid-token", { method: "POST", body })).status).toBe(413);
});

test("a class of 40 can open the app at once, with six connections for each browser", async () => {
  const { hostname, port } = new URL((await startTestService()).appOrigin);
  const sockets = Array.from({ length: 240 }, () => connect(Number(port), hostname));
  await Promise.all(sockets.map((socket) => once(socket, "connect")));
  // The service accepts them all first.
  await setTimeout(100);
  const answers = sockets.map((socket) => once(socket, "data"));
  for (const socket of sockets) socket.write("GET /version HTTP/1.1\r\nHost: localhost\r\n\r\n");
  for (const [answer] of await Promise.all(answers)) expect(String(answer)).toContain("200 OK");
  for (const socket of sockets) socket.destroy();
});

test("the update text has a part for each language", async () => {
  const service = await startTestService({ updateTexts: { en: "News", zh: "新闻" } });
  const answer = await (await ask(service, "/version")).json();
  expect(answer).toMatchObject({ isForce: false, desc: "lang[zh]\n新闻\nlang[en]\nNews" });
});

test("a picture can be uploaded once, under the name in its token, and its address follows the service", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const tokenFor = (filename: string) => a.ask(UserGroup.vmtgCreateBlobixToken, { bucket: "kestova", filename });
  const put = async (path: string, body: Uint8Array<ArrayBuffer>, filename = "a.png") => {
    const Authorization = (await tokenFor(filename)).token;
    return ask(service, path, { method: "PUT", headers: { Authorization }, body });
  };
  for (const name of ["../a.png", ".hidden", "a/b.png", ""]) expect((await tokenFor(name)).rescode).toBe(3600001);
  expect((await put("/upload/kestova/b.png", png)).status).toBe(403);
  expect((await put("/upload/kestova/..%2Fa.png", png)).status).toBe(403);
  expect((await put("/upload/kestova/a.png", Buffer.from("<svg/>"))).status).toBe(415);
  expect((await put("/upload/kestova/a.png", pngOf(10_000, 10))).status).toBe(413);

  const taken = await put("/upload/kestova/a.png", png);
  const address = await taken.text();
  expect(address).toBe(`${service.appOrigin}/kestova/a.png`);
  expect((await put("/upload/kestova/a.png", png)).status).toBe(409);
  const picture = await fetch(`${address}?imageview/4/w/160.0/h/160.0`);
  expect(picture.headers.get("Content-Type")).toBe("image/png");
  expect(Buffer.from(await picture.arrayBuffer())).toEqual(png);
  expect((await ask(service, "/kestova/b.png")).status).toBe(404);

  await a.ask(UserGroup.vmtgGrpmgrSetNick, { nick: "Ann", images: address });
  const { uinfo } = await a.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  expect(uinfo?.images).toBe(address);
  // The newest three pictures are kept, and the one that the account shows.
  for (const name of ["b", "c", "d", "e"]) await put(`/upload/kestova/${name}.png`, png, `${name}.png`);
  const kept = readdirSync(join(service.dataFolder, "uploads", "kestova"));
  expect(kept.sort()).toEqual(["a.png", "c.png", "d.png", "e.png"]);
  // The service gets another port.
  await service.restart();
  const { client } = await a.back(service.appOrigin);
  const moved = await client.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  expect(moved.uinfo?.images).toBe(`${service.appOrigin}/kestova/a.png`);
});

test("pictures that nobody reads do not fill the memory", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const { token } = await a.ask(UserGroup.vmtgCreateBlobixToken, { bucket: "kestova", filename: "a.png" });
  const body = Buffer.concat([png, Buffer.alloc(4_900_000)]);
  await ask(service, "/upload/kestova/a.png", { method: "PUT", headers: { Authorization: token }, body });
  const { hostname, port } = new URL(service.appOrigin);
  const { arrayBuffers } = process.memoryUsage();
  const beginnings = Array.from({ length: 40 }, () => {
    const socket = connect(Number(port), hostname);
    socket.write(`GET /kestova/a.png HTTP/1.1\r\nHost: ${hostname}\r\n\r\n`);
    return once(socket, "readable");
  });
  await Promise.all(beginnings);
  expect(process.memoryUsage().arrayBuffers - arrayBuffers).toBeLessThan(50_000_000);
});

test("a guest can only renew a valid token, and gets none on a barred device", async () => {
  const service = await startTestService();
  await seed(service.store, { barred: [{ device: "bad", hours: 2 }] });
  const post = async (path: string, fields: object, Authorization = "") => {
    const options = { method: "POST", headers: { Authorization }, body: JSON.stringify(fields) };
    return (await ask(service, path, options)).json();
  };
  const guest = await post("/request-uid-token", { deviceid: "good" });
  expect(guest).toEqual({ rescode: 0, uid: expect.any(Number), token: expect.any(String), expire: 86_400 });
  const { uid, token } = guest as { uid: number; token: string };
  expect(await post("/update-uid-token", { uid })).toEqual({ rescode: 1 });
  expect(await post("/update-uid-token", { uid: uid + 1 }, token)).toEqual({ rescode: 1 });
  expect(await post("/update-uid-token", { uid }, token)).toMatchObject({ rescode: 0, uid });
  // A script that renews it again and again is stopped, and others in the same network still get theirs.
  const again = await Promise.all(Array.from({ length: 10 }, () => post("/update-uid-token", { uid }, token)));
  expect(again).toContainEqual({ rescode: tryLater });
  const other = (await post("/request-uid-token", { deviceid: "other" })) as { uid: number; token: string };
  expect(await post("/update-uid-token", { uid: other.uid }, other.token)).toMatchObject({ rescode: 0 });
  const { unblocktime, ...refusal } = (await post("/request-uid-token", { deviceid: "bad" })) as {
    unblocktime: number;
  };
  expect(refusal).toEqual({ rescode: 4 });
  expect(unblocktime).toBeGreaterThan(Date.now());
});

test("requests from pages of another origin are refused", async () => {
  const service = await startTestService();
  const fromSite = { method: "POST", headers: { Origin: service.siteOrigin }, body: "{}" };
  for (const path of ["/configs/httpQuery", "/userFeedbackSec"]) {
    expect((await ask(service, path, fromSite)).status).toBe(403);
  }
});
