import type { Outgoing, Surroundings } from "./Way";

/** A room that can be reached and has nobody in it. Tests replace what matters to them. */
export const testSurroundings = (own: Partial<Surroundings> = {}): Surroundings => ({
  iceServers: () => [],
  mixesLayers: () => false,
  online: () => true,
  others: new Map(),
  shows: () => true,
  signal() {},
  received() {},
  holdBackVideos() {},
  ...own,
});

export const noTracks = (): Outgoing => ({ audio: null, video: null, limit: {} as never });
