import { expect, test, vi } from "vitest";
import { devices } from "./devices";

class Track {
  readyState = "live";
  constructor(readonly kind: "audio" | "video") {}
  stop(): void {
    this.readyState = "ended";
  }
}

test("after two requests at once, only the track that was taken stays open", async () => {
  vi.useFakeTimers();
  const tracks: Track[] = [];
  const getUserMedia = async ({ audio, video }: MediaStreamConstraints) => {
    const opened = [audio && new Track("audio"), video && new Track("video")].filter((track) => track instanceof Track);
    tracks.push(...opened);
    return { getTracks: () => opened };
  };
  vi.stubGlobal("navigator", { mediaDevices: { getUserMedia } });
  await Promise.all([devices.open(["camera", "microphone"]), devices.open(["camera", "microphone"])]);
  const taken = devices.take("microphone");
  vi.advanceTimersByTime(10_000);
  expect(tracks).toHaveLength(4);
  expect(tracks.filter(({ readyState }) => readyState === "live")).toEqual([taken]);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ["NotReadableError", "busy"],
  ["NotFoundError", "missing"],
  ["NotAllowedError", "refused"],
])("after a %s, the camera is %s", async (name, reason) => {
  const getUserMedia = () => Promise.reject(new DOMException("No picture", name));
  vi.stubGlobal("navigator", { mediaDevices: { getUserMedia } });
  devices.closeUnused();
  await expect(devices.open(["camera"])).rejects.toThrow("No picture");
  expect(devices.whyClosed("camera")).toBe(reason);
  vi.unstubAllGlobals();
});
