import { startWhenAllowed } from "./startWhenAllowed";

interface Voice {
  player: HTMLAudioElement;
  track: MediaStreamTrack | undefined;
  /** Whether the member says that he sends. */
  on: boolean;
}

/** Plays the others, each in an element of his own. Sound never depends on what is to be seen. */
export class SoundBoard {
  private readonly voices = new Map<string, Voice>();
  private readonly muted = new Set<string>();
  private allMuted = false;

  setVoice(uid: string, track: MediaStreamTrack | undefined, on: boolean): void {
    const voice = this.voices.get(uid) ?? { player: new Audio(), track: undefined, on };
    this.voices.set(uid, voice);
    voice.on = on;
    if (track !== voice.track) {
      voice.track = track;
      voice.player.srcObject = track ? new MediaStream([track]) : null;
    }
    this.play(uid, voice);
  }

  remove(uid: string): void {
    const voice = this.voices.get(uid);
    if (voice) voice.player.srcObject = null;
    this.voices.delete(uid);
  }

  mute(uid: string, muted: boolean): void {
    if (muted) this.muted.add(uid);
    else this.muted.delete(uid);
    this.playAll();
  }

  muteAll(muted: boolean): void {
    this.allMuted = muted;
    this.playAll();
  }

  /** Mutes end with the meeting. */
  forgetMutes(): void {
    this.muted.clear();
    this.allMuted = false;
  }

  isHeard(uid: string): boolean {
    return this.voices.get(uid)?.on === true && !this.allMuted && !this.muted.has(uid);
  }

  private playAll(): void {
    for (const [uid, voice] of this.voices) this.play(uid, voice);
  }

  private play(uid: string, { player, track }: Voice): void {
    player.muted = !this.isHeard(uid);
    // Unmuting may pause an element that has only played in silence so far.
    if (track && !player.muted) startWhenAllowed(() => player.play());
  }
}
