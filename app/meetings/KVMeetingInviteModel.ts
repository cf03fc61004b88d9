import { makeAutoObservable, observable } from "mobx";

export interface InviteMember {
  /** The name that he is shown under. */
  nick: string;
  /** How the service knows him: his uid, or his name where he has none. */
  contact: string;
  uid: string;
}

/** Who is invited to the meeting of one page, in the order in which they were added. */
export class KVMeetingInviteModel {
  readonly invitedList: InviteMember[] = observable.array([], { deep: false });

  constructor() {
    makeAutoObservable(this, {}, { name: "KVMeetingInviteModel", deep: false });
  }

  addInvitedList(member: InviteMember): void {
    this.invitedList.push(member);
  }

  getMemberContactList(): string[] {
    return this.invitedList.map(({ contact }) => contact);
  }
}
