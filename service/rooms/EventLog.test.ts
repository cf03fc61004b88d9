import { expect, test } from "vitest";
import { decodeAnswerOrEvent } from "../../protocol/frames";
import { EventLog } from "./EventLog";

test("a log that is too large drops its oldest events, and knows which ones are missing", () => {
  const log = new EventLog();
  const d = { text: "x".repeat(15_000_000) };
  for (let events = 0; events < 5; events += 1) log.add({ ch: "portix_chatto_event", d }, { kind: "chat" });
  expect([log.last, log.reaches(1), log.reaches(2)]).toEqual([5, false, true]);
  const missed = log.missed("7", { chat: 0 }, 3).map((frame) => decodeAnswerOrEvent(String(frame)));
  expect(missed).toMatchObject([{ n: 4 }, { n: 5 }]);
});

test("a page that has missed very many events gets none of them: sending them all would halt the service", () => {
  const log = new EventLog();
  for (let events = 0; events < 10_001; events += 1) log.add({ ch: "portix_chatto_event", d: {} }, { kind: "chat" });
  expect([log.reaches(0), log.reaches(1)]).toEqual([false, true]);
});
