import { onTouch } from "./startWhenAllowed";

interface Voice {
  /** Created when the voice is first played. */
  player: HTMLAudioElement | undefined;
  track: MediaStreamTrack | undefined;
  /** Whether the member claims to send sound. */
  on: boolean;
  /** The browser plays this voice only after the user touches the page. */
  isHeldBack: boolean;
}

/** How many voices can start between two touches. */
const spares = 8;
/** In milliseconds. */
const retryInterval = 1_000;

/** Plays the other members, each in a separate element. Sound never depends on what is shown. */
export class SoundBoard {
  private readonly voices = new Map<string, Voice>();
  private readonly muted = new Set<string>();
  private allMuted = false;
  /** On an iPhone a player can start without a touch only if a touch has started it before. */
  private spare: HTMLAudioElement[] = [];
  private toldHeldBack = false;
  private retry: ReturnType<typeof setTimeout> | undefined;

  constructor(
    /** Whether the user has to touch the page to hear the others. */
    private readonly onHeldBack: (isHeldBack: boolean) => void,
  ) {
    onTouch(() => {
      while (this.spare.length < spares) {
        const player = new Audio();
        // It has no voice to play yet, and rejects if it never gets one.
        player.play().catch(() => {});
        this.spare.push(player);
      }
      this.playAll();
    });
    document.addEventListener("visibilitychange", () => this.playAll());
  }

  setVoice(uid: string, track: MediaStreamTrack | undefined, on: boolean): void {
    const voice = this.voices.get(uid) ?? { player: undefined, track: undefined, on, isHeldBack: false };
    this.voices.set(uid, voice);
    voice.on = on;
    if (track !== voice.track) {
      voice.track = track;
      if (voice.player) voice.player.srcObject = track ? new MediaStream([track]) : null;
    }
    this.play(uid, voice);
  }

  remove(uid: string): void {
    const player = this.voices.get(uid)?.player;
    if (player) player.srcObject = null;
    this.voices.delete(uid);
    this.tellHeldBack();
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

  private play(uid: string, voice: Voice): void {
    const isHeard = this.isHeard(uid);
    if (voice.player) voice.player.muted = !isHeard;
    if (voice.track && isHeard) void this.start(voice, voice.track);
    else this.noteHeldBack(voice, false);
  }

  private async start(voice: Voice, track: MediaStreamTrack): Promise<void> {
    if (!voice.player) {
      voice.player = this.spare.pop() ?? new Audio();
      voice.player.srcObject = new MediaStream([track]);
      voice.player.onpause = () => {
        if (voice.track?.readyState === "live") this.playSoon();
      };
    }
    try {
      // Unmuting may pause an element that has only played muted so far.
      const start = voice.player.play();
      if (voice.player.paused && !voice.isHeldBack) this.playSoon();
      await start;
      this.noteHeldBack(voice, false);
    } catch (error) {
      // Any other error means that a newer call has replaced this one.
      if (error instanceof DOMException && error.name === "NotAllowedError") this.noteHeldBack(voice, true);
    }
  }

  /**
   * On an iPhone, a call or Siri pauses all players, and they may not start again by themselves. `play` has no effect
   * before the call is over.
   */
  private playSoon(): void {
    clearTimeout(this.retry);
    this.retry = setTimeout(() => this.playAll(), retryInterval);
  }

  private noteHeldBack(voice: Voice, isHeldBack: boolean): void {
    voice.isHeldBack = isHeldBack;
    this.tellHeldBack();
  }

  private tellHeldBack(): void {
    const isHeldBack = [...this.voices.values()].some((voice) => voice.isHeldBack);
    if (isHeldBack === this.toldHeldBack) return;
    this.toldHeldBack = isHeldBack;
    this.onHeldBack(isHeldBack);
  }
}
