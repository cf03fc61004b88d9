import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Device } from "./Device";

class Track extends EventTarget {
  readonly kind = "audio";
  readyState = "live";
  muted = false;
  stop(): void {
    this.readyState = "ended";
  }
}

let answers: (Track | DOMException)[];
const getUserMedia = vi.fn(async () => {
  const answer = answers.shift();
  if (!(answer instanceof Track)) throw answer;
  return { getTracks: () => [answer] };
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockImplementation(() => {});
  getUserMedia.mockClear();
  vi.stubGlobal("navigator", { mediaDevices: Object.assign(new EventTarget(), { getUserMedia }) });
  vi.stubGlobal("document", Object.assign(new EventTarget(), { visibilityState: "visible" }));
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function comeBack(): Promise<void> {
  document.dispatchEvent(new Event("visibilitychange"));
  await vi.advanceTimersByTimeAsync(2_000);
}

test("a user who refuses the microphone is not asked again on each return to the page", async () => {
  answers = [new DOMException("", "NotAllowedError")];
  const microphone = new Device("microphone", () => {});
  expect(await microphone.open()).toBe(false);
  await comeBack();
  expect(getUserMedia).toHaveBeenCalledOnce();
});

test.each([
  ["unplugged", "NotFoundError"],
  ["forbidden", "NotAllowedError"],
])("a user whose only microphone is %s is told so once", async (_, error) => {
  const track = new Track();
  answers = [track, new DOMException("", error)];
  const onLost = vi.fn();
  const microphone = new Device("microphone", () => {}, onLost);
  await microphone.open();
  track.stop();
  track.dispatchEvent(new Event("ended"));
  await comeBack();
  expect(onLost).toHaveBeenCalledOnce();
});

test("after a phone call the microphone is reopened, with retries", async () => {
  const [before, after] = [new Track(), new Track()];
  answers = [before, new DOMException("", "NotReadableError"), after];
  const microphone = new Device("microphone", () => {});
  await microphone.open();
  before.muted = true;
  await comeBack();
  expect(microphone.delivering).toBeUndefined();
  await comeBack();
  expect(microphone.delivering).toBe(after);
  microphone.close();
  expect(after.readyState).toBe("ended");
});
