import { makeAutoObservable } from "mobx";

/** What every floor may know of the meeting whose room is open. Whoever joins and leaves keeps it current. */
export class KVMeetingRoomManager {
  /** Set before the room opens, while a join is under way. */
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
