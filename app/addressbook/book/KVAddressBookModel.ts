/** A person in the company's address book. There is one record, even if he is in several departments. */
export interface DeptMemberInfoModel {
  readonly memberId: string;
  /** "0" if he has no account yet. */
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
  /** The department's name after its parent's, as in "Sales - East". Shown in the picker. */
  readonly label: string;
  readonly members: readonly DeptMemberInfoModel[];
  readonly departments: readonly DeptMemberRelationModel[];
  /** The number of members in it and below. A person in two departments counts twice. */
  readonly count: number;
}

/** A department or the whole company. */
export type Group = Pick<DeptMemberRelationModel, "members" | "departments">;

/** A company with all its people. Immutable: a new version is a new tree. */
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

/** This department id means the company itself. */
const company = "0";

/**
 * Builds the tree of departments and members, in the given order. Leaves out departments without a known parent, and
 * those that are each other's parents.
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
