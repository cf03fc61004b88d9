import { makeAutoObservable } from "mobx";

/** The meeting whose room is open, for all layers of the app. The code that joins and leaves meetings updates it. */
export class KVMeetingRoomManager {
  /** Already set during a join, before the room opens. */
  meetingId: string | undefined;
  inMeeting = false;

  constructor() {
    makeAutoObservable(this, {}, { name: "KVMeetingRoomManager", deep: false });
  }

  isInMeeting(meetingId: string): boolean {
    return this.inMeeting && this.meetingId === meetingId;
  }

  setMeetingId(meetingId: string): void {
    this.meetingId = meetingId;
  }

  joinMeeting(meetingId: string): void {
    this.meetingId = meetingId;
    this.inMeeting = true;
  }

  leave(): void {
    this.meetingId = undefined;
    this.inMeeting = false;
  }
}

export const meetingRoomManager = new KVMeetingRoomManager();
