import type { MessageInitShape } from "@bufbuild/protobuf";
import { UserGroup } from "../../protocol/catalogue";
import type { MemberInfoSchema } from "../../protocol/generated/usergroup_pb";
import { type Answered, forAccounts, type SignedIn } from "../calls/define";
import { Refusal } from "../ground/results";
import { findAccount } from "../store/accounts";
import {
  type Company,
  type CompanyMember,
  departmentsOf,
  findCompany,
  membershipsOf,
  membersOf,
  personalName,
} from "../store/companies";

/** Users can only see the address book of their own company. */
function ownCompany({ service: { store }, uid }: SignedIn, comId: string): Company {
  const company = comId === findAccount(store, uid)?.comId ? findCompany(store, comId) : undefined;
  if (!company) throw new Refusal(3640008);
  return company;
}

export function memberInfo({
  memberId,
  uid,
  name,
  mobile,
  email,
  image,
}: CompanyMember): MessageInitShape<typeof MemberInfoSchema> {
  return { memberId, uid, name, mobile, email, image };
}

const book = forAccounts(UserGroup.vmtgGrpmgrGetBookAddress, (request, caller) => {
  const { store } = caller.service;
  const { comId, name, image, version } = ownCompany(caller, request.companyId);
  if (request.version === BigInt(version)) throw new Refusal(3640018);
  const deptInfo = departmentsOf(store, comId).map(({ departmentId, name, father }) => ({
    departmentId,
    departmentName: name,
    fatherDeptId: father,
  }));
  return {
    version: BigInt(version),
    companyInfo: { name, image },
    deptInfos: { deptInfo },
    deptMemberInfos: { deptMemberInfo: membershipsOf(store, comId) },
    memberInfos: { memberInfo: membersOf(store, comId).map(memberInfo) },
  };
});

const ownName = forAccounts(UserGroup.vmtgGrpmgrGetPersonalName, (request, caller) => {
  const { comId } = ownCompany(caller, request.comId);
  return { name: personalName(caller.service.store, comId, caller.uid) };
});

export const addressBook: Answered[] = [book, ownName];
