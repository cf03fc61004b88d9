/*
 * Runs the invite model and the picker's tree against a small fake company, without drawing any
 * page. Before each test a recording host and a test server are connected, "Me" is signed in and
 * the address book is loaded through the same requests as in the app. The tests then tap names on
 * a model and compare compact strings: one sign for each group, and the names of the selected,
 * sent or finally invited people. The server's answers and the last sent names are shared
 * variables that are set anew for each test.
 */
import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { MeetingInviteReq } from "../../../protocol/generated/meeting_pb";
import { MemberInfoSchema } from "../../../protocol/generated/usergroup_pb";
import type { Doors } from "../../core/navigation/doors";
import { signedIn } from "../../core/signedIn";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../../requests/testServer";
import { KVAddressBook } from "../book/KVAddressBook";
import type { DeptMemberInfoModel, DeptMemberRelationModel, Group } from "../book/KVAddressBookModel";
import { KVAddressBookInviteModel, type KVInviteStatus } from "./KVAddressBookInviteModel";
import { MemberTree } from "./MemberTree";

/** A `memberId` is ten times the uid. Fay has no account yet. */
const people = ["Me", "Ann", "Ben", "Cat", "Dan"].map((name, at) => ({
  memberId: String((at + 1) * 10),
  uid: String(at + 1),
  name,
}));

/** Ben is in two departments. */
const relations = { "0": ["Me", "Fay"], "1": ["Ann", "Ben"], "2": ["Ben", "Cat"], "3": ["Dan"] };

/**
 * Department "0" is the company itself, so Me and Fay belong to no department. East lies inside
 * Sales, so a walk through Sales meets Ben twice, which tests the removal of duplicates. Archive
 * has no members.
 */
const company = {
  version: 1n,
  companyInfo: { name: "Example Ltd" },
  deptInfos: {
    deptInfo: [
      { departmentId: "1", departmentName: "Sales", fatherDeptId: "0" },
      { departmentId: "2", departmentName: "East", fatherDeptId: "1" },
      { departmentId: "3", departmentName: "Lab", fatherDeptId: "0" },
      { departmentId: "4", departmentName: "Archive", fatherDeptId: "0" },
    ],
  },
  memberInfos: { memberInfo: [...people, { memberId: "60", name: "Fay" }] },
  deptMemberInfos: {
    deptMemberInfo: Object.entries(relations).flatMap(([departmentId, names]) =>
      names.map((name) => ({ departmentId, memberId: idOf(name) })),
    ),
  },
};

/**
 * Fay is not in `people`, because she has no uid, so an unknown name gets her id, "60".
 */
function idOf(name: string): string {
  return people.find((person) => person.name === name)?.memberId ?? "60";
}

/**
 * Works only for names in `people`. Any other name, even Fay, would give an empty message without
 * an id.
 */
const infos = (...names: string[]) =>
  names.map((name) => create(MemberInfoSchema, { ...people.find((person) => person.name === name) }));

/**
 * The names in the last invitation request, or undefined if none was sent.
 */
let sent: string[] | undefined;
let answers: TestAnswers;

beforeEach(async () => {
  sent = undefined;
  answers = {
    GetUserinfo: () => ({ uinfo: { comId: "9" } }),
    GetPersonalName: () => ({}),
    GetBookAddress: () => company,
    MeetingInvite({ memberInfos }: MeetingInviteReq) {
      sent = memberInfos?.memberInfo.map(({ name }) => name);
      return {};
    },
  };
  // The host must be connected before the book is loaded, because the request goes through its
  // `portix_service` channel.
  connectHost(
    recordingHost({
      portix_service: { sendRequestWithParameters: testServer(answers) },
      portixtallyo: { reportMetrics: null, reportTimesEvent: null },
      portixlogger: { info: null },
    }),
  );
  signedIn.change({ uid: "1" });
  await KVAddressBook.loadAddressBook();
});

afterEach(() => signedIn.clear());

/**
 * The id decides how `invited` is read. With a real id these people are fixed, and taps cannot
 * remove them.
 */
const ordered = { meetingId: "5", invited: infos("Me"), isOnMeeting: false };
/**
 * With the id "0" the meeting is not scheduled yet, so `invited` is only an earlier selection,
 * which taps can still change.
 */
const fresh = { meetingId: "0", invited: [], isOnMeeting: false };
/**
 * `present` holds uids, not member ids: "3" is Ben, whose `memberId` is "30".
 */
const running = { meetingId: "5", invited: [], isOnMeeting: true, present: ["3"] };

const signs: Record<KVInviteStatus, string> = { NotInvited: "-", NewInvited: "+", Invited: "=", InOnMeeting: "o" };

/**
 * Lists each department before its subdepartments. The default value covers a book that is not
 * loaded.
 */
const below = (departments: readonly DeptMemberRelationModel[] = []): DeptMemberRelationModel[] =>
  departments.flatMap((department) => [department, ...below(department.departments)]);

/** The company first, then Sales, East, Lab and Archive. */
const groups = () => [KVAddressBook.addressBookBean as Group, ...below(KVAddressBook.addressBookBean?.departments)];

const marksOf = (model: KVAddressBookInviteModel) =>
  groups()
    .map((group) => signs[model.groupStatusOf(group)])
    .join("");

/** Taps a department, a person or "everybody". */
function tap(model: KVAddressBookInviteModel, name: string): void {
  // Must have the same order as `groups()`, since the index found here is used there. "everybody"
  // stands for the company at index 0.
  const names = ["everybody", ...below(KVAddressBook.addressBookBean?.departments).map((one) => one.departmentName)];
  // For a person `indexOf` gives -1, so `group` is undefined and the name is looked up among the
  // members instead.
  const group = groups()[names.indexOf(name)];
  const members = groups().flatMap(({ members }) => members);
  if (group) model.changeGroupStatus(group);
  else model.changeInviteStatus(members.find((member) => member.name === name) as DeptMemberInfoModel);
}

// The columns are the title, the meeting, the taps, the group signs and the selected names. After
// a tap on Sales, for example, the signs are "-++-=": Fay and Dan keep the company at "-", Sales
// and East are newly selected, Lab is untouched, and Archive is "=" because nobody in it can be
// changed. In the running meeting, the taps on Ben and Me have no visible effect, as their status
// is fixed.
test.each<[string, Omit<Doors["addressBookInvite"], "onClosed">, string, string, string]>([
  ["a scheduled meeting", ordered, "", "----=", "Me"],
  ["one person in two departments", ordered, "Ben", "----=", "Me Ben"],
  ["a department and its subdepartments", ordered, "Sales", "-++-=", "Me Ann Ben Cat"],
  ["all but one of a department", ordered, "Sales, Cat", "----=", "Me Ann Ben"],
  ["a department whose members were tapped one by one", ordered, "Cat, Ben, Ann", "-++-=", "Me Ann Ben Cat"],
  ["everybody", ordered, "everybody", "++++=", "Me Fay Ann Ben Cat Dan"],
  ["everybody, then nobody", ordered, "everybody, everybody", "----=", "Me"],
  ["an empty department, which changes nothing", ordered, "Archive", "----=", "Me"],
  [
    "some people who are already invited",
    { ...ordered, invited: infos("Me", "Dan", "Ben") },
    "Lab, Ben",
    "---==",
    "Me Ben Dan",
  ],
  ["a partly invited department", { ...ordered, invited: infos("Me", "Cat") }, "East", "--+-=", "Me Ben Cat"],
  ["an earlier selection", { ...fresh, invited: infos("Me", "Dan") }, "", "---+=", "Me Dan"],
  ["an earlier selection, removed", { ...fresh, invited: infos("Me", "Dan") }, "Lab", "----=", "Me"],
  ["a running meeting with Ben inside", running, "East", "--+-=", "Cat"],
  ["all others of a running meeting", running, "everybody, Ben, Me", "++++=", "Fay Ann Cat Dan"],
])("checkboxes and selection of %s", (_, meeting, taps, marks, selected) => {
  const model = new KVAddressBookInviteModel(meeting);
  // Splitting an empty text gives one empty name, which the filter removes.
  for (const name of taps.split(", ").filter(Boolean)) tap(model, name);
  expect([marksOf(model), model.selectedMemberList.map(({ name }) => name).join(" ")]).toEqual([marks, selected]);
});

// The last two columns differ because the server gets only what is new to it, while the caller
// gets the full list. If Dan is invited and Ann is tapped, the request has "Me Ann Dan" in the
// tree's order, but Dan stays first in the caller's list and the others are appended.
test.each<[string, Omit<Doors["addressBookInvite"], "onClosed">, string, string | undefined, string]>([
  ["only new people, if the user is already invited", ordered, "Ann", "Ann", "Me Ann"],
  ["everybody, if he is not invited yet", { ...ordered, invited: infos("Dan") }, "Ann", "Me Ann Dan", "Dan Me Ann"],
  ["nobody, if nobody is selected", ordered, "Lab, Lab", undefined, "Me"],
  ["nobody, if the meeting is not scheduled yet", fresh, "Dan", undefined, "Me Dan"],
  ["nobody, if only the user himself is left", fresh, "Dan, Dan", undefined, ""],
  ["nobody who is already in the meeting", running, "East", "Cat", "Cat"],
])("the sent invitations and the caller's list: %s", async (_, meeting, taps, requested, invited) => {
  const model = new KVAddressBookInviteModel(meeting);
  for (const name of taps.split(", ")) tap(model, name);
  const isDone = await model.sureAction();
  // The page may close after a successful request, or without any request if there is no meeting
  // yet. "Lab, Lab" selects and deselects Dan, so nothing is left to send and the page stays open.
  expect(isDone).toBe(requested !== undefined || meeting.meetingId === "0");
  expect(sent?.join(" ")).toBe(requested);
  expect(model.invited.map(({ name }) => name).join(" ")).toBe(invited);
});

test("after a failed invitation the selection is kept, and nobody counts as invited", async () => {
  const model = new KVAddressBookInviteModel(ordered);
  tap(model, "Ann");
  const { MeetingInvite } = answers;
  // The test server reads this object at each request, so a replaced handler works at once.
  answers.MeetingInvite = () => undefined;
  expect(await model.sureAction()).toBe(false);
  // Ann is still selected, and Me is still the only invited person.
  expect([model.newSelectCount, model.invited.length]).toEqual([1, 1]);
  answers.MeetingInvite = MeetingInvite as never;
  // The second attempt needs no new tap, because the failure left the selection as it was.
  expect(await model.sureAction()).toBe(true);
});

test("a new book keeps the selection, except for people who have left the company", async () => {
  const model = new KVAddressBookInviteModel(fresh);
  tap(model, "Ann");
  tap(model, "Cat");
  // The relations still name Cat's id, so the new book also has to cope with a member who has no
  // entry. The model may keep her id, too, but lists only people found in the book.
  const left = company.memberInfos.memberInfo.filter(({ name }) => name !== "Cat");
  answers.GetBookAddress = () => ({ ...company, version: 2n, memberInfos: { memberInfo: left } });
  await KVAddressBook.loadAddressBook();
  expect(model.invited.map(({ name }) => name)).toEqual(["Me", "Ann"]);
});

test("a search is case-sensitive and finds a person in each of his departments", () => {
  const tree = new MemberTree();
  const found = (text: string) => {
    tree.search(text);
    return tree.found.map(({ member, label }) => `${member.name}: ${label}`);
  };
  // Ben is found once in each department, and the label of a subdepartment includes its parent.
  expect(found("en")).toEqual(["Ben: Sales", "Ben: Sales - East"]);
  // People outside all departments are labelled with the company's name.
  expect(found("e")).toContain("Me: Example Ltd");
  expect(found("b")).toEqual([]);
});
