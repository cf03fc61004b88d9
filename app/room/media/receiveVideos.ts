import { autorun } from "mobx";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import { unawaited } from "../../core/KVLogger";

function receive(uid: string, isSeen: boolean): void {
  unawaited(PortixSonari.stopRemoteVideoStream({ uid, stopped: !isSeen }), "KVSonariUtils");
}

/** Ends what was begun last. A room still on its way out must not pause whom the next one shows. */
let latest: (() => void) | undefined;

/**
 * Receives the videos that are seen, and pauses the others. Whoever is no longer listed is paused too. The answer ends
 * it and pauses all.
 */
export function receiveVideos(videos: () => ReadonlyMap<string, boolean>): () => void {
  let before: ReadonlyMap<string, boolean> = new Map();
  const follow = (now: ReadonlyMap<string, boolean>) => {
    for (const [uid, isSeen] of now) if (before.get(uid) !== isSeen) receive(uid, isSeen);
    for (const [uid, wasSeen] of before) if (wasSeen && !now.has(uid)) receive(uid, false);
    before = now;
  };
  const stop = autorun(() => follow(videos()));
  latest = stop;
  return () => {
    stop();
    if (latest === stop) follow(new Map());
  };
}
