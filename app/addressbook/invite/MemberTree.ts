import { makeAutoObservable } from "mobx";
import { getLocale } from "../../core/texts/KVLocale";
import { KVAddressBook } from "../book/KVAddressBook";
import type { DeptMemberInfoModel, DeptMemberRelationModel, Group } from "../book/KVAddressBookModel";

/** A row of the picker, with an id that no other one has. What lies below a department at the top is indented. */
export type TreeRow = { id: string; isIndented: boolean } & (
  | { member: DeptMemberInfoModel }
  /** Without a department, it stands for the whole company. */
  | { group: Group; label: string; department?: DeptMemberRelationModel }
);

/** Somebody who was found, once for each department that lists him. */
export interface FoundRow {
  id: string;
  member: DeptMemberInfoModel;
  /** Where he was found. */
  label: string;
}

/** What of the company the picker shows: the open departments, or those found by a text. */
export class MemberTree {
  /** Empty as long as nobody searches. Capitals count. */
  text = "";
  private expanded: ReadonlySet<string> = new Set();

  constructor() {
    makeAutoObservable(this, {}, { name: "MemberTree", deep: false });
  }

  /** Flat, without what lies in closed departments. Members come before the departments beside them. */
  get rows(): readonly TreeRow[] {
    const { addressBookBean: book } = KVAddressBook;
    if (!book) return [];
    const all = `${getLocale("Address_Book_Select_All")}(${book.companySize})`;
    const rows: TreeRow[] = [{ id: "all", isIndented: false, group: book, label: all }];
    const add = ({ members, departments }: Group, within = "") => {
      const isIndented = within !== "";
      for (const member of members) {
        rows.push({ id: `${within}/${member.memberId}`, isIndented, member });
      }
      for (const department of departments) {
        const { departmentId, departmentName: label } = department;
        rows.push({ id: departmentId, isIndented, group: department, label, department });
        if (this.expanded.has(departmentId)) add(department, departmentId);
      }
    };
    add(book);
    return rows;
  }

  get found(): readonly FoundRow[] {
    const { addressBookBean: book } = KVAddressBook;
    const { text } = this;
    if (!book || !text) return [];
    const inGroup = ({ members, departments }: Group, id: string, label: string): FoundRow[] => [
      ...members
        .filter(({ name }) => name.includes(text))
        .map((member) => ({ id: `${id}/${member.memberId}`, member, label })),
      ...departments.flatMap((department) => inGroup(department, department.departmentId, department.label)),
    ];
    return inGroup(book, "", book.companyName);
  }

  isExpanded({ departmentId }: DeptMemberRelationModel): boolean {
    return this.expanded.has(departmentId);
  }

  search(text: string): void {
    this.text = text;
  }

  toggle({ departmentId }: DeptMemberRelationModel): void {
    const expanded = new Set(this.expanded);
    if (!expanded.delete(departmentId)) expanded.add(departmentId);
    this.expanded = expanded;
  }
}
