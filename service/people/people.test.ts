import { expect, test } from "vitest";
import { MeetingRoomName, MeetingService, UserGroup } from "../../protocol/catalogue";
import { seed } from "../seed";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

test("the address book comes whole, once for each version, and to its own company only", async () => {
  const service = await startTestService();
  const { companies } = await seed(service.store, {
    accounts: [{ key: "first", mobile: "13800000001", nick: "Ann" }],
    companies: [
      {
        key: "own",
        name: "Example Ltd",
        departments: [
          { key: "d1", name: "Sales" },
          { key: "d2", name: "East", parent: "d1" },
        ],
        members: [
          { name: "First Member", account: "first", departments: ["d1", "d2"] },
          { name: "Not yet active", mobile: "13800000009" },
        ],
      },
      { key: "other", name: "Others" },
    ],
  });
  const a = await service.signIn("13800000001");
  const { vmtgGrpmgrGetBookAddress: book, vmtgGrpmgrSetNick: rename } = UserGroup;
  const companyId = companies.own ?? "";
  const first = await a.ask(book, { companyId, version: 0n });
  expect(first).toMatchObject({
    rescode: 0,
    companyInfo: { name: "Example Ltd" },
    deptInfos: {
      deptInfo: [
        { departmentId: "1", departmentName: "Sales", fatherDeptId: "0" },
        { departmentId: "2", departmentName: "East", fatherDeptId: "1" },
      ],
    },
    memberInfos: {
      memberInfo: [
        { uid: a.uid, name: "First Member" },
        { uid: "0", mobile: "13800000009" },
      ],
    },
  });
  const [active, waiting] = first.memberInfos?.memberInfo ?? [];
  expect(first.deptMemberInfos?.deptMemberInfo).toMatchObject([
    { departmentId: "1", memberId: active?.memberId },
    { departmentId: "2", memberId: active?.memberId },
    { departmentId: "0", memberId: waiting?.memberId },
  ]);

  const again = await a.ask(book, { companyId, version: first.version });
  expect([again.rescode, again.memberInfos]).toEqual([3640018, undefined]);
  await a.ask(rename, { nick: "Ann", images: "https://example.org/a.png" });
  const { memberInfos } = await a.ask(book, { companyId, version: first.version });
  expect(memberInfos?.memberInfo[0]?.image).toBe("https://example.org/a.png");
  expect(await a.ask(book, { companyId: companies.other ?? "" })).toMatchObject({ rescode: 3640008 });
  const { name } = await a.ask(UserGroup.vmtgGrpmgrGetPersonalName, { comId: companyId });
  expect(name).toBe("First Member");
  const { uinfo } = await a.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  expect(uinfo).toMatchObject({ nick: "Ann", name: "First Member", mobile: "13800000001", comId: companyId, uac: 86 });
  expect(uinfo).toMatchObject({ company: "Example Ltd", companySize: 2 });
});

test("whoever signs up with a number from an address book finds his company and his invitations", async () => {
  const service = await startTestService();
  const { companies } = await seed(service.store, {
    accounts: [{ key: "first", mobile: "13800000001" }],
    companies: [
      {
        key: "own",
        name: "Example Ltd",
        members: [
          { name: "First", account: "first" },
          { name: "Colleague", mobile: "13800000002" },
          { name: "Abroad", mobile: "004413800000002" },
        ],
      },
      { key: "other", name: "Others", members: [{ name: "Freelancer", mobile: "13800000002" }] },
    ],
  });
  const a = await service.signIn("13800000001");
  const companyId = companies.own ?? "";
  const book = () => a.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId });
  const before = await book();
  const meetingid = service.meeting(a);
  await a.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos: before.memberInfos });

  const b = await service.signIn("13800000002");
  const { uinfo } = await b.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  expect(uinfo).toMatchObject({ comId: companyId, name: "Colleague" });
  const { memberInfos } = await b.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid });
  expect(memberInfos.map(({ uid }) => uid)).toEqual([a.uid, b.uid, "0"]);
  expect(memberInfos.map(({ mobile }) => mobile)).toEqual(before.memberInfos?.memberInfo.map(({ mobile }) => mobile));
  const after = await book();
  expect(after.version).toBeGreaterThan(before.version);
  expect(after.memberInfos?.memberInfo.map(({ uid }) => uid)).toEqual([a.uid, b.uid, "0"]);

  // A book that is written later finds him, too, but he stays where he is.
  const late = { key: "late", name: "Late Ltd", members: [{ name: "Colleague", mobile: "13800000002" }] };
  await seed(service.store, { companies: [late] });
  expect((await b.ask(UserGroup.vmtgGrpmgrGetUserinfo, {})).uinfo?.comId).toBe(companyId);
});

test("phone numbers and addresses of invitees are for their colleagues only", async () => {
  const service = await startTestService();
  const phones = ["13800000001", "13800000002", "13800000003"] as const;
  const [host, colleague, stranger] = await Promise.all(phones.map((phone) => service.signIn(phone)));
  const entries = phones.map((mobile, index) => ({ name: `Member ${index}`, mobile }));
  await seed(service.store, {
    companies: [
      { key: "own", name: "Example Ltd", members: entries.slice(0, 2) },
      { key: "other", name: "Others", members: entries.slice(2) },
    ],
  });
  const meetingid = service.meeting(host as TestClient);
  for (const client of [host, colleague, stranger] as TestClient[]) {
    await client.join(meetingid);
    const { uinfo } = await client.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
    const { memberInfos } = await client.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: uinfo?.comId ?? "" });
    // Whoever is inside may invite himself.
    await client.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos });
  }
  const seenBy = async (client?: TestClient) => {
    const answer = await client?.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid });
    return answer?.memberInfos.map(({ name, mobile }) => ({ name, mobile }));
  };
  const [first, second, other] = entries;
  const bare = (entry?: object) => ({ ...entry, mobile: "" });
  expect(await seenBy(colleague)).toEqual([first, second, bare(other)]);
  expect(await seenBy(stranger)).toEqual([bare(first), bare(second), other]);
});

test.each([
  ["Ann", "", 0],
  ["  ", "", 3640010],
  ["sixteen letters!", "", 3640010],
  ["十五个字也可以用作昵称没有问题", "", 0],
  ["RudeWord", "", 3640010],
  ["Ann", "javascript:alert(1)", 3600001],
])("the name %j with the picture %j gives %i", async (nick, images, rescode) => {
  const service = await startTestService({ forbidden: ["", "rude", ""] });
  const a = await service.signIn("13800000001");
  expect(await a.ask(UserGroup.vmtgGrpmgrSetNick, { nick, images })).toMatchObject({ rescode });
  const hasRudeWord = nick.toLowerCase().includes("rude");
  const checked = await a.ask(UserGroup.vmtgGrpmgrCheckSensitiveWord, { word: `Hello ${nick}` });
  expect(checked.rescode).toBe(hasRudeWord ? 3640011 : 0);
});

test("a template keeps what the service does not know, but not a higher limit", async () => {
  const service = await startTestService({ maxMembers: 20 });
  const a = await service.signIn("13800000001");
  const own = { request: a.uid, requestType: 0 };
  const { templateInfo } = await a.ask(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, own);
  expect(templateInfo).toMatchObject({ maxmember: 20, maxMemberLimit: 20, roomTemplateStatus: 15 });
  const unknown = { no: 99, wireType: 0, data: new Uint8Array([7]) };
  const changes = { roomname: "Den", maxmember: 500, maxMemberLimit: 500, $unknown: [unknown] };
  const changed = Object.assign(templateInfo as object, changes);
  await a.ask(MeetingRoomName.vmtgRoommgrSetRoomTemplateInfo, { ...own, templateInfo: changed });
  const kept = (await a.ask(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, own)).templateInfo;
  expect(kept).toMatchObject({ roomname: "Den", maxmember: 20, maxMemberLimit: 20, $unknown: [unknown] });
});
