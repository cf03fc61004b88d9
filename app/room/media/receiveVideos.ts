import { autorun } from "mobx";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import { unawaited } from "../../core/log/KVLogger";

function receive(uid: string, isSeen: boolean): void {
  unawaited(PortixSonari.stopRemoteVideoStream({ uid, stopped: !isSeen }), "KVSonariUtils");
}

/**
 * Receives the visible videos, and pauses the others and those of members who have left. Returns a function that stops
 * it and pauses all, except after leaving the room: the next room may already show the same videos.
 */
export function receiveVideos(videos: () => ReadonlyMap<string, boolean>, hasLeft: () => boolean): () => void {
  let before: ReadonlyMap<string, boolean> = new Map();
  const follow = (now: ReadonlyMap<string, boolean>) => {
    for (const [uid, isSeen] of now) if (before.get(uid) !== isSeen) receive(uid, isSeen);
    for (const [uid, wasSeen] of before) if (wasSeen && !now.has(uid)) receive(uid, false);
    before = now;
  };
  const stop = autorun(() => follow(videos()));
  return () => {
    stop();
    if (!hasLeft()) follow(new Map());
  };
}
