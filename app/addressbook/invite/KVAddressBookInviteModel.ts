import { create } from "@bufbuild/protobuf";
import { makeAutoObservable } from "mobx";
import { type MemberInfo, MemberInfoSchema } from "../../../protocol/generated/usergroup_pb";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import type { Doors } from "../../core/navigation/doors";
import { OneAtATime } from "../../core/OneAtATime";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { inviteMembers } from "../../requests/inviteMembers";
import { KVAddressBook } from "../book/KVAddressBook";
import type { DeptMemberInfoModel, Group } from "../book/KVAddressBookModel";

/**
 * A person is not invited, already invited, newly selected, or in the meeting. Taps only change `NotInvited` and
 * `NewInvited`. A group is `NotInvited` if anybody in it is, and `Invited` if no tap can change it.
 */
export type KVInviteStatus = "NotInvited" | "Invited" | "NewInvited" | "InOnMeeting";

type Status = (member: DeptMemberInfoModel) => KVInviteStatus;

const noCompany: Group = { members: [], departments: [] };
const nobody: ReadonlySet<string> = new Set();

/** The people invited to a meeting, and those selected now. Stores `memberId`s, as the book may change meanwhile. */
export class KVAddressBookInviteModel {
  readonly sending = new OneAtATime();
  private invitedMemberList: readonly MemberInfo[] = [];
  private chosen = nobody;

  constructor(private readonly meeting: Omit<Doors["addressBookInvite"], "onClosed">) {
    if (this.isOrdered) this.invitedMemberList = meeting.invited;
    else this.chosen = new Set(meeting.invited.map(({ memberId }) => memberId));
    makeAutoObservable(this, {}, { name: "KVAddressBookInvite", deep: false });
  }

  get company(): Group {
    return KVAddressBook.addressBookBean ?? noCompany;
  }

  /** All invited and selected people, in the tree's order. The user comes first, or not at all in a running meeting. */
  get selectedMemberList(): readonly DeptMemberInfoModel[] {
    const { status } = this;
    const { uid: ownUid } = signedIn;
    const selected = this.people.filter((member) => {
      const found = status(member);
      return found === "Invited" || found === "NewInvited";
    });
    const others = selected.filter(({ uid }) => uid !== ownUid);
    return this.meeting.isOnMeeting ? others : [...selected.filter(({ uid }) => uid === ownUid), ...others];
  }

  get newSelectCount(): number {
    const { status } = this;
    return this.people.filter((member) => status(member) === "NewInvited").length;
  }

  statusOf(member: DeptMemberInfoModel): KVInviteStatus {
    return this.status(member);
  }

  groupStatusOf(group: Group): KVInviteStatus {
    return this.groups.get(group) ?? "Invited";
  }

  changeInviteStatus(member: DeptMemberInfoModel): void {
    this.choose([member], this.statusOf(member) === "NotInvited");
  }

  /** Selects everybody in the group, or nobody if all are already selected. */
  changeGroupStatus(group: Group): void {
    this.choose(membersOf(group), this.groupStatusOf(group) === "NotInvited");
  }

  /** Clears the whole selection, even what was selected before the picker opened. */
  clear(): void {
    this.chosen = nobody;
  }

  /** Invites the selected people, if the meeting is already scheduled. Returns whether the page can close. */
  async sureAction(): Promise<boolean> {
    const isDone = await this.sending.run(async () => {
      if (this.isOrdered && this.newSelectCount === 0) return refuse("Address_Book_Please_Add_Member");
      if (!mayAct({ offline: "Sign_bad_network" })) return false;
      if (!this.isOrdered) return true;

      const members = this.getMemberInfos();
      const { rescode } = await inviteMembers(this.meeting.meetingId, members);
      if (rescode !== 0) return refuse("Address_Book_Fail_To_Invite");
      this.keepInvited(members);
      KVToast.show(getLocale("Address_Book_Success_To_Invite"));
      return true;
    });
    return isDone ?? false;
  }

  /** The new list for the caller. It is empty if only the user himself is in a meeting that is not scheduled yet. */
  get invited(): readonly MemberInfo[] {
    if (this.isOrdered) return this.invitedMemberList;
    if (!KVAddressBook.addressBookBean) return this.meeting.invited;
    return this.newSelectCount > 0 ? this.getMemberInfos() : [];
  }

  private get isOrdered(): boolean {
    return this.meeting.meetingId !== "0";
  }

  /** All people without duplicates, in the tree's order. */
  private get people(): readonly DeptMemberInfoModel[] {
    return [...new Set(membersOf(this.company))];
  }

  private get fixed(): ReadonlyMap<string, KVInviteStatus> {
    const { invitedMemberList } = this;
    const members = new Set(invitedMemberList.map(({ memberId }) => memberId));
    // A person who was invited before he joined the company has no `memberId` in that list, so compare uids, too.
    const accounts = new Set([signedIn.uid, ...invitedMemberList.map(({ uid }) => uid)]);
    const present = new Set(this.meeting.present);
    const fixed = new Map<string, KVInviteStatus>();
    for (const { memberId, uid } of this.people) {
      const hasAccount = uid !== "0";
      if (members.has(memberId) || (hasAccount && accounts.has(uid))) fixed.set(memberId, "Invited");
      else if (hasAccount && present.has(uid)) fixed.set(memberId, "InOnMeeting");
    }
    return fixed;
  }

  private get status(): Status {
    const { fixed, chosen } = this;
    return ({ memberId }) => fixed.get(memberId) ?? (chosen.has(memberId) ? "NewInvited" : "NotInvited");
  }

  private get groups(): ReadonlyMap<Group, KVInviteStatus> {
    const { status } = this;
    const groups = new Map<Group, KVInviteStatus>();
    const judge = (group: Group): KVInviteStatus => {
      let judged: KVInviteStatus = "Invited";
      const take = (found: KVInviteStatus) => {
        if (found === "NotInvited" || (found === "NewInvited" && judged === "Invited")) judged = found;
      };
      for (const member of group.members) take(status(member));
      for (const department of group.departments) take(judge(department));
      groups.set(group, judged);
      return judged;
    };
    judge(this.company);
    return groups;
  }

  private choose(members: readonly DeptMemberInfoModel[], isChosen: boolean): void {
    const chosen = new Set(this.chosen);
    for (const { memberId } of members) {
      if (isChosen) chosen.add(memberId);
      else chosen.delete(memberId);
    }
    this.chosen = chosen;
  }

  /** If the user himself is already invited, only the new people are sent; otherwise everybody, with him. */
  private getMemberInfos(): MemberInfo[] {
    const isOwnInvited = this.invitedMemberList.some(({ uid }) => uid === signedIn.uid);
    return this.selectedMemberList
      .filter((member) => !isOwnInvited || this.statusOf(member) === "NewInvited")
      .map(({ memberId, uid, name, mobile, email, image }) =>
        create(MemberInfoSchema, { memberId, uid, name, mobile, email, image }),
      );
  }

  private keepInvited(members: readonly MemberInfo[]): void {
    const known = new Set(this.invitedMemberList.map(({ memberId }) => memberId));
    this.invitedMemberList = [...this.invitedMemberList, ...members.filter(({ memberId }) => !known.has(memberId))];
    this.chosen = nobody;
  }
}

function refuse(why: TextKey): false {
  KVToast.show(getLocale(why));
  return false;
}

/** A person in two departments is listed twice. */
function membersOf({ members, departments }: Group, found: DeptMemberInfoModel[] = []): DeptMemberInfoModel[] {
  for (const member of members) found.push(member);
  for (const department of departments) membersOf(department, found);
  return found;
}
