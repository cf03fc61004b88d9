import { action, makeObservable, observable } from "mobx";
import { KVToast } from "../../core/KVToast";
import { KVLogger } from "../../core/log/KVLogger";
import { loadDoor } from "../../core/navigation/doors";
import { getLocale } from "../../core/texts/KVLocale";
import type { Road } from "./joinMeeting";

export type PageRoad = Pick<Road, "askPassword" | "onWrongPassword"> & { signal: AbortSignal };

/** Shared by the join pages: holds the meeting's number, and allows one attempt at a time. */
export abstract class JoinPageState {
  /** As it was typed. */
  meetingId = "";
  isJoining = false;
  /** Why the last attempt failed. */
  refusal = "";
  readonly startTime = Date.now();
  /** The number and password of an invitation. */
  private invited = { meetingId: "", password: "" };
  private readonly closing = new AbortController();

  constructor(name: string) {
    makeObservable<JoinPageState, "change">(
      this,
      { meetingId: observable, isJoining: observable, refusal: observable, setMeetingId: action, change: action },
      { name },
    );
    void loadDoor("meetingRoom");
  }

  setMeetingId(meetingId: string, password = ""): void {
    if (password) this.invited = { meetingId, password };
    this.change({ meetingId, refusal: "" });
  }

  /** Removes the error, which may no longer apply. */
  protected edited(): void {
    this.change({ refusal: "" });
  }

  /** Returns whether the page can close. It can once the user has entered a password, right or wrong. */
  async join(askPassword: Road["askPassword"]): Promise<boolean> {
    if (this.isJoining) return false;
    this.change({ isJoining: true, refusal: "" });
    const { signal } = this.closing;
    let password: string | undefined;
    const askOnce = async () => {
      const { invited } = this;
      if (invited.password && invited.meetingId === this.meetingId) return invited.password;
      password = await askPassword();
      return password;
    };
    // The next attempt asks the user for the password.
    const onWrongPassword = () => {
      this.invited.password = "";
    };
    let refusal: string | undefined;
    try {
      refusal = await this.actionJoin({ signal, askPassword: askOnce, onWrongPassword });
    } catch (error) {
      if (signal.aborted) return false;
      KVLogger.logError(`The join fails: ${error}`, "JoinPage");
      refusal = getLocale("Sign_bad_network");
    }
    const isLastAct = password !== undefined;
    // The page closes, so a toast shows the reason.
    if (refusal && isLastAct) KVToast.show(refusal);
    this.change({ isJoining: false, refusal: (!isLastAct && refusal) || "" });
    return isLastAct;
  }

  /** The page has closed. */
  dispose(): void {
    this.closing.abort();
  }

  /** Returns the error text if the join fails. */
  protected abstract actionJoin(road: PageRoad): Promise<string | undefined>;

  private change(facts: Partial<Pick<JoinPageState, "meetingId" | "isJoining" | "refusal">>): void {
    Object.assign(this, facts);
  }
}

/** The number of a meeting without leading zeros, or undefined if the text is not a number. */
export function readMeetingId(typed: string): string | undefined {
  return /^0*([1-9]\d*)$/.exec(typed)?.[1];
}
