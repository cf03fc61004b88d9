import { makeAutoObservable } from "mobx";
import { getLocale } from "../../core/texts/KVLocale";
import { KVAddressBook } from "../book/KVAddressBook";
import type { DeptMemberInfoModel, DeptMemberRelationModel, Group } from "../book/KVAddressBookModel";

/** A row of the picker, with a unique id. Rows below a top-level department are indented. */
export type TreeRow = { id: string; isIndented: boolean } & (
  | { member: DeptMemberInfoModel }
  /** Without a department, the row is for the whole company. */
  | { group: Group; label: string; department?: DeptMemberRelationModel }
);

/** A search result. A person has one for each of his departments. */
export interface FoundRow {
  id: string;
  member: DeptMemberInfoModel;
  /** The department. */
  label: string;
}

/** The rows of the picker: the expanded departments, or the search results. */
export class MemberTree {
  /** The search text, case-sensitive. Empty if there is no search. */
  text = "";
  private expanded: ReadonlySet<string> = new Set();

  constructor() {
    makeAutoObservable(this, {}, { name: "MemberTree", deep: false });
  }

  /** A flat list without the contents of collapsed departments. Members come before departments of the same level. */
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
