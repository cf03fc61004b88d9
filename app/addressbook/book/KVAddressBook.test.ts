/*
 * Runs the shared KVAddressBook against a scripted server and a recording host, and checks both
 * the book that results and the requests that were made. beforeEach builds fresh answers, which a
 * test replaces to simulate a failure or a change of user in mid-request. signedIn drives the
 * rest: a change of company drops the shown book and starts reading the stored one, while
 * loadAddressBook asks the server. These objects live on between the tests, so each test has to
 * end signed out and outside a meeting.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { QueryCompanyMemberInfosReq } from "../../../protocol/generated/usergroup_pb";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { signedIn } from "../../core/signedIn";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { files } from "../../platform/storage/files";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { KVAddressBook } from "./KVAddressBook";
import type { DeptMemberRelationModel } from "./KVAddressBookModel";

/**
 * Above Number.MAX_SAFE_INTEGER: an id that passed through a JavaScript number would come back as
 * 123456755012345680.
 */
const large = "123456755012345678";

/** The server's data of each company: two colleagues, one of them in two departments. */
const company = (name: string, version = 5n) => ({
  version,
  companyInfo: { name, image: "https://example.org/logo.png" },
  deptInfos: {
    deptInfo: [
      { departmentId: "10", departmentName: "Archive", fatherDeptId: "0" },
      { departmentId: "2", departmentName: "Sales", fatherDeptId: "0" },
      { departmentId: "3", departmentName: "East", fatherDeptId: "2" },
      { departmentId: "0", departmentName: "Itself", fatherDeptId: "0" },
      { departmentId: "8", departmentName: "Ring", fatherDeptId: "9" },
      { departmentId: "9", departmentName: "Ring", fatherDeptId: "8" },
    ],
  },
  deptMemberInfos: {
    deptMemberInfo: [
      { departmentId: "3", memberId: large },
      { departmentId: "2", memberId: large },
      { departmentId: "0", memberId: "4" },
      { departmentId: "77", memberId: "4" },
      { departmentId: "2", memberId: "99" },
    ],
  },
  memberInfos: {
    memberInfo: [
      { memberId: large, uid: "34359738375", name: `${name}'s Ann` },
      { memberId: "4", name: "Ben" },
    ],
  },
});

let answers: TestAnswers;
let host: ReturnType<typeof recordingHost>;
let asked: string[];

beforeEach(() => {
  asked = [];
  answers = {
    // The company id is the user id with a 0 after it, so user 7 belongs to company 70 and
    // different users get different companies.
    GetUserinfo: () => ({ uinfo: { comId: `${signedIn.uid}0` } }),
    GetPersonalName: () => ({ name: "Ann" }),
    GetBookAddress({ companyId, version }: QueryCompanyMemberInfosReq) {
      asked.push(`${companyId} ${version}`);
      // company() delivers version 5, so a client that already has it gets a nonzero code, upon
      // which its book must stay.
      return version === 5n ? { rescode: 3640018 } : company(`Company ${companyId}`);
    },
  };
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer(answers) },
    portixtallyo: { reportMetrics: null, reportTimesEvent: null },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
});

afterEach(() => signedIn.clear());

/** Signs in as after a restart, when the device already knows the company. */
const signIn = (uid: string, companyId = "0") => signedIn.change({ uid, companyId });

const shown = (departments: readonly DeptMemberRelationModel[] = []): object[] =>
  departments.map(({ label, count, members, departments }) => [
    `${label} ${count}`,
    ...members.map(({ name }) => name),
    ...shown(departments),
  ]);

test("each version of a company's book is loaded once, and the stored one shows first", async () => {
  signIn("7");
  await KVAddressBook.loadAddressBook();
  const { addressBookBean: book } = KVAddressBook;
  expect(book).toMatchObject({ companyName: "Company 70", companySize: 2, version: 5n, companyId: "70" });
  // Ben's other relation names department 77, which does not exist, and member 99 has no record,
  // so both relations are dropped.
  expect(book?.members.map(({ name }) => name)).toEqual(["Ben"]);
  // Sales precedes Archive because rows are read by numeric id, 2 before 10. Ann counts once in
  // Sales and once in East below it, which makes 2. Departments 8 and 9 are each other's parents,
  // so no path from the company reaches them.
  expect(shown(book?.departments)).toEqual([
    ["Sales 2", "Company 70's Ann", ["Sales - East 1", "Company 70's Ann"]],
    ["Archive 0"],
  ]);
  expect(book?.departments[0]?.members[0]).toMatchObject({ memberId: large, uid: "34359738375" });

  signedIn.clear();
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook).toMatchObject({ addressBookBean: undefined, missing: undefined });
  // The known company makes the reaction read the stored book without a call of loadAddressBook.
  // That gives no promise to await, hence the poll.
  signIn("7", "70");
  await expect.poll(() => KVAddressBook.addressBookBean).toEqual(book);
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook.addressBookBean).toEqual(book);

  signIn("8", "80");
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook.addressBookBean?.companyName).toBe("Company 80");
  expect(asked).toEqual(["70 0", "70 5", "80 0"]);
  expect(JSON.stringify(host.calls.filter(({ channel }) => channel === "portixlogger"))).not.toContain("Ben");
});

test("a failure shows an error but keeps a loaded book, and the next load tries again", async () => {
  const { GetBookAddress } = answers;
  answers.GetBookAddress = () => undefined;
  signIn("9");
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook).toMatchObject({ addressBookBean: undefined, missing: "Sign_bad_network" });
  answers.GetBookAddress = GetBookAddress as never;
  // Not awaited yet: the old error is cleared synchronously, before the first request is answered,
  // so that the spinner can return.
  const loading = KVAddressBook.loadAddressBook();
  expect(KVAddressBook.missing).toBeUndefined();
  await loading;
  const { addressBookBean } = KVAddressBook;
  expect(addressBookBean?.companyName).toBe("Company 90");
  answers.GetUserinfo = () => undefined;
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook.addressBookBean).toBe(addressBookBean);
});

test("an answer for a user who has signed out is ignored, and the next user gets his own book", async () => {
  const { GetBookAddress } = answers as { GetBookAddress: (request: QueryCompanyMemberInfosReq) => object };
  answers.GetBookAddress = (request: QueryCompanyMemberInfosReq) => {
    // The user changes while the server is answering. The load for user 7 then discards the
    // answer, and its loop runs again for user 8 within the same promise.
    if (request.companyId === "70") signIn("8");
    return GetBookAddress(request);
  };
  signIn("7");
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook.addressBookBean?.companyName).toBe("Company 80");
});

test("a book that is stored while its user signs out does not stay on the device", async () => {
  const { write } = files;
  const writing = vi.spyOn(files, "write").mockImplementationOnce((path, content) => {
    // The sign-out comes before the write, so the file appears only afterwards and the load itself
    // has to remove it.
    signedIn.clear();
    return write(path, content);
  });
  signIn("7");
  await KVAddressBook.loadAddressBook();
  expect(writing).toHaveBeenCalledOnce();
  expect(await files.list("/databases")).toEqual([]);
});

test("a user without a company is told so, and nothing is loaded while a meeting is open", async () => {
  answers.GetUserinfo = () => ({ uinfo: { comId: "0" } });
  signIn("5");
  await KVAddressBook.loadAddressBook();
  expect(KVAddressBook.missing).toBe("Address_Book_Function_Use_Message");
  meetingRoomManager.joinMeeting("1");
  signIn("6", "60");
  await KVAddressBook.loadAddressBook();
  // Left before the checks, so that a failing one does not carry the open meeting into a later
  // test.
  meetingRoomManager.leave();
  expect(KVAddressBook.missing).toBe("Sign_bad_network");
  expect(asked).toEqual([]);
});
