/** Somebody in the company's address book: one record, however many departments list him. */
export interface DeptMemberInfoModel {
  readonly memberId: string;
  /** "0" for whoever has no account yet. */
  readonly uid: string;
  readonly name: string;
  readonly mobile: string;
  readonly email: string;
  /** The address of his picture, or "". */
  readonly image: string;
}

export interface DeptMemberRelationModel {
  readonly departmentId: string;
  readonly departmentName: string;
  /** Says in a list where its members belong: its name, and before it the one of the department above. */
  readonly label: string;
  readonly members: readonly DeptMemberInfoModel[];
  readonly departments: readonly DeptMemberRelationModel[];
  /** How many entries stand in it and below. Whoever is in two departments counts twice. */
  readonly count: number;
}

/** What a department and the whole company have in common. */
export type Group = Pick<DeptMemberRelationModel, "members" | "departments">;

/** A company with all who belong to it. A new version is a new tree: nothing in it ever changes. */
export interface KVAddressBookBean extends Group {
  readonly companyId: string;
  readonly companyName: string;
  /** The address of its picture, or "". */
  readonly companyLogo: string;
  readonly companySize: number;
  readonly version: bigint;
}

export interface DepartmentRow {
  departmentId: string;
  departmentName: string;
  fatherDeptId: string;
}

export interface RelationRow {
  departmentId: string;
  memberId: string;
}

const nameless = "--";

/** As the id of a department, this is the company itself. */
const company = "0";

/**
 * Joins departments and members to a tree, in the order given. What hangs below no known department is left out, and so
 * are departments that are each other's fathers.
 */
export function buildAddressBook(
  facts: Omit<KVAddressBookBean, keyof Group>,
  departments: readonly DepartmentRow[],
  members: readonly DeptMemberInfoModel[],
  relations: readonly RelationRow[],
): KVAddressBookBean {
  const people = new Map(members.map((member) => [member.memberId, member]));
  const membersIn = new Lists<DeptMemberInfoModel>();
  for (const { departmentId, memberId } of relations) {
    const member = people.get(memberId);
    if (member) membersIn.add(departmentId, member);
  }
  const departmentsIn = new Lists<DepartmentRow>();
  for (const department of departments) {
    if (department.departmentId !== company) departmentsIn.add(department.fatherDeptId, department);
  }

  const below = (id: string, father = ""): DeptMemberRelationModel[] =>
    departmentsIn.of(id).map(({ departmentId, departmentName: name }) => {
      const departmentName = name || nameless;
      const members = membersIn.of(departmentId);
      const departments = below(departmentId, departmentName);
      const count = departments.reduce((sum, { count }) => sum + count, members.length);
      const label = father ? `${father} - ${departmentName}` : departmentName;
      return { departmentId, departmentName, label, members, departments, count };
    });
  return { ...facts, members: membersIn.of(company), departments: below(company) };
}

class Lists<Value> {
  private readonly lists = new Map<string, Value[]>();

  add(key: string, value: Value): void {
    const list = this.lists.get(key);
    if (list) list.push(value);
    else this.lists.set(key, [value]);
  }

  of(key: string): readonly Value[] {
    return this.lists.get(key) ?? [];
  }
}
