import { action, makeObservable, observable, observableRef } from "mobx";
import type { PageStack } from "./navigation/PageStack";

/** What every floor may know of the meeting whose room is open. Whoever joins and leaves keeps it current. */
export class KVMeetingRoomManager {
  /** Set before the room opens, while a join is under way. */
  meetingId: string | undefined;
  inMeeting = false;
  /** The room's own stack, where its dialogs and commands open pages. */
  context: PageStack | undefined;

  constructor() {
    makeObservable(
      this,
      {
        meetingId: observable,
        inMeeting: observable,
        context: observableRef,
        setMeetingId: action,
        setContext: action,
        joinMeeting: action,
        leave: action,
      },
      { name: "KVMeetingRoomManager" },
    );
  }

  isInMeeting(meetingId: string): boolean {
    return this.inMeeting && this.meetingId === meetingId;
  }

  setMeetingId(meetingId: string): void {
    this.meetingId = meetingId;
  }

  setContext(context: PageStack): void {
    this.context = context;
  }

  joinMeeting(meetingId: string): void {
    this.meetingId = meetingId;
    this.inMeeting = true;
  }

  leave(): void {
    this.meetingId = undefined;
    this.context = undefined;
    this.inMeeting = false;
  }
}

export const meetingRoomManager = new KVMeetingRoomManager();
