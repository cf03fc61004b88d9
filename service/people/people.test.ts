import { expect, test } from "vitest";
import { MeetingRoomName, MeetingService, UserGroup } from "../../protocol/catalogue";
import { seed } from "../seed";
import { changeAccount } from "../store/accounts";
import { changePicture } from "../store/companies";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

test("the whole address book is sent once for each version, and only to its own company", async () => {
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
        { uid: "0", mobile: "008613800000009" },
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
  const images = `${service.appOrigin}/kestova/a.png`;
  await a.ask(rename, { nick: "Ann", images });
  const { memberInfos } = await a.ask(book, { companyId, version: first.version });
  expect(memberInfos?.memberInfo[0]?.image).toBe(images);
  expect(await a.ask(book, { companyId: companies.other ?? "" })).toMatchObject({ rescode: 3640008 });
  const { name } = await a.ask(UserGroup.vmtgGrpmgrGetPersonalName, { comId: companyId });
  expect(name).toBe("First Member");
  const { uinfo } = await a.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  expect(uinfo).toMatchObject({ nick: "Ann", name: "First Member", mobile: "13800000001", comId: companyId, uac: 86 });
  expect(uinfo).toMatchObject({ company: "Example Ltd", companySize: 2 });
});

test("a phone with the address book of a former service gets the new one, even for the same company id", async () => {
  const bookOf = async (name: string, version = 0n) => {
    const service = await startTestService();
    await seed(service.store, { companies: [{ key: "own", name, members: [{ name, mobile: "13800000001" }] }] });
    const client = await service.signIn("13800000001");
    return client.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: "1001", version });
  };
  const former = await bookOf("Former");
  expect(await bookOf("New", former.version)).toMatchObject({ rescode: 0, companyInfo: { name: "New" } });
});

test("a new user whose number is in address books gets his company, and the invitations of all companies", async () => {
  const service = await startTestService();
  const host = (mobile: string) => ({ name: "Host", mobile });
  const { companies } = await seed(service.store, {
    companies: [
      {
        key: "own",
        name: "Example Ltd",
        members: [
          host("13800000001"),
          { name: "Colleague", mobile: "+86 138-0000 0002" },
          { name: "Abroad", mobile: "004313800000002" },
        ],
      },
      { key: "other", name: "Others", members: [host("13800000003"), { name: "Freelancer", mobile: "13800000002" }] },
    ],
  });
  const own = await service.signIn("13800000001");
  const other = await service.signIn("13800000003");
  const book = (client: TestClient, key: string) =>
    client.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: companies[key] ?? "" });
  const inviteAll = async (client: TestClient, key: string) => {
    const meetingid = service.meeting(client);
    const { memberInfos, version } = await book(client, key);
    await client.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos });
    return { meetingid, version };
  };
  const before = await inviteAll(own, "own");
  const early = await inviteAll(other, "other");

  const invited = await service.signIn("13800000002");
  const { uinfo } = await invited.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
  expect(uinfo).toMatchObject({ comId: companies.own, name: "Colleague" });
  const after = await book(own, "own");
  expect(after.version).toBeGreaterThan(before.version);
  expect(after.memberInfos?.memberInfo.map(({ uid }) => uid)).toEqual([own.uid, invited.uid, "0"]);

  const late = await inviteAll(other, "other");
  for (const { meetingid } of [before, early, late]) {
    const { rescode, memberInfos } = await invited.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid });
    expect([rescode, memberInfos[1]?.uid]).toEqual([0, invited.uid]);
  }
});

test("a company that is seeded again has a new address book, and invitations follow the phone numbers", async () => {
  const service = await startTestService();
  const sow = (...people: [name: string, mobile: string][]) => {
    const members = people.map(([name, mobile]) => ({ name, mobile }));
    return seed(service.store, { companies: [{ key: "own", name: "Example Ltd", members }] });
  };
  const { companies } = await sow(["Ann", "13800000001"], ["Ben", "13800000002"], ["Cat", "13800000003"]);
  const phones = ["13800000001", "13800000002", "13800000003", "13800000004"];
  const [ann, ben, cat, dan] = (await Promise.all(phones.map((phone) => service.signIn(phone)))) as [
    TestClient,
    TestClient,
    TestClient,
    TestClient,
  ];
  const book = (client: TestClient, version = 0n) =>
    client.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: companies.own ?? "", version });
  const { version, memberInfos } = await book(ann);
  const meetingid = service.meeting(ann);
  await ann.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos });

  // Ben has a new name, and Cat's old number was wrong.
  expect(await sow(["Ben Miller", "138 0000 0002"], ["Cat", "13800000004"], ["Ann", "13800000001"])).toMatchObject({
    companies,
  });
  const next = await book(ann, version);
  const [first, second, third] = memberInfos?.memberInfo ?? [];
  expect(next.memberInfos?.memberInfo).toMatchObject([
    { memberId: second?.memberId, uid: ben.uid, name: "Ben Miller" },
    { memberId: third?.memberId, uid: dan.uid },
    { memberId: first?.memberId, uid: ann.uid },
  ]);
  const reach = async (client: TestClient) => [
    (await book(client)).rescode,
    (await client.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid })).rescode,
  ];
  expect(await Promise.all([ben, dan].map(reach))).toEqual([
    [0, 0],
    [0, 0],
  ]);
  const refused = await reach(cat);
  expect(refused).not.toContain(0);

  await sow(["Ann", "13800000001"]);
  expect(await reach(ben)).toEqual(refused);
});

test("only colleagues see the phone numbers and addresses of invitees", async () => {
  const service = await startTestService();
  const phones = ["13800000001", "13800000002", "13800000003", "13800000004"] as const;
  const [host, colleague, stranger, friend] = await Promise.all(phones.map((phone) => service.signIn(phone)));
  const entries = phones.map((mobile, index) => ({ name: `Member ${index}`, mobile }));
  await seed(service.store, {
    companies: [
      { key: "own", name: "Example Ltd", members: entries.slice(0, 2) },
      { key: "other", name: "Others", members: entries.slice(2) },
    ],
  });
  const meetingid = service.meeting(host as TestClient);
  for (const client of [host, colleague, stranger, friend] as TestClient[]) {
    await client.join(meetingid);
    const { uinfo } = await client.ask(UserGroup.vmtgGrpmgrGetUserinfo, {});
    const { memberInfos } = await client.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: uinfo?.comId ?? "" });
    // Any member of a meeting can invite his colleagues, but only the organiser himself, too.
    await client.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos });
  }
  const seenBy = async (client?: TestClient) => {
    const answer = await client?.ask(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid });
    return answer?.memberInfos.map(({ name, mobile }) => ({ name, mobile }));
  };
  const [first, second, third, fourth] = entries.map(({ name, mobile }) => ({ name, mobile: `0086${mobile}` }));
  const bare = (entry?: object) => ({ ...entry, mobile: "" });
  expect(await seenBy(colleague)).toEqual([first, second, bare(fourth), bare(third)]);
  expect(await seenBy(stranger)).toEqual([bare(first), bare(second), fourth, third]);
});

test.each([
  ["Ann", 0],
  ["  ", 3640010],
  ["sixteen letters!", 3640010],
  ["十五个字也可以用作昵称没有问题", 0],
  ["RudeWord", 3640010],
])("the name %j gives %i", async (nick, rescode) => {
  const service = await startTestService({ forbidden: ["", "rude", ""] });
  const a = await service.signIn("13800000001");
  expect(await a.ask(UserGroup.vmtgGrpmgrSetNick, { nick, images: "" })).toMatchObject({ rescode });
  const hasRudeWord = nick.toLowerCase().includes("rude");
  const checked = await a.ask(UserGroup.vmtgGrpmgrCheckSensitiveWord, { word: `Hello ${nick}` });
  expect(checked.rescode).toBe(hasRudeWord ? 3640011 : 0);
});

test("a text is not searched for forbidden words if it is too long for the chat: it would halt the service", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const check = async (word: string) => (await a.ask(UserGroup.vmtgGrpmgrCheckSensitiveWord, { word })).rescode;
  expect([await check("x".repeat(3000)), await check(`${" ".repeat(3000)}x`)]).toEqual([3600001, 0]);
});

test("pictures of other websites are refused, or removed at the next start, and do not block a new name", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  await seed(service.store, {
    companies: [{ key: "own", name: "Own", members: [{ name: "Ann", mobile: "13800000001" }] }],
  });
  const { vmtgGrpmgrSetNick: rename, vmtgGrpmgrGetUserinfo: profile, vmtgGrpmgrGetBookAddress: book } = UserGroup;
  const { appOrigin, siteOrigin } = service;
  const own = `${siteOrigin}/a.png`;
  expect(await a.ask(rename, { nick: "Ann", images: own })).toMatchObject({ rescode: 0, uinfo: { images: own } });
  const elsewhere = "https://example.org/a.png";
  for (const images of [elsewhere, `${appOrigin}.example.org/a.png`, "javascript:alert(1)"]) {
    expect(await a.ask(rename, { nick: "Ann", images })).toMatchObject({ rescode: 3600001 });
  }

  // As a former version has stored it.
  changeAccount(service.store, a.uid, { images: elsewhere });
  changePicture(service.store, a.uid, elsewhere);
  await service.restart();
  const { client } = await a.back(service.appOrigin);
  const { uinfo } = await client.ask(profile, {});
  const { memberInfos } = await client.ask(book, { companyId: uinfo?.comId ?? "" });
  expect([uinfo?.images, memberInfos?.memberInfo[0]?.image]).toEqual(["", ""]);
  expect(await client.ask(rename, { nick: "Bea", images: elsewhere })).toMatchObject({
    uinfo: { nick: "Bea", images: "" },
  });
});

test("a template keeps unknown fields, but not a higher member limit", async () => {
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
