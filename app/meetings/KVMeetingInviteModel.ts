import { makeAutoObservable, observable } from "mobx";

export interface InviteMember {
  /** The displayed name. */
  nick: string;
  /** Identifies the member for the service: the uid, or the name if there is no uid. */
  contact: string;
  uid: string;
}

/** The members invited on one page, in the order in which they were added. */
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
