import { expect, test } from "vitest";
import { MeetingService, UserGroup } from "../../protocol/catalogue";
import { seed } from "../seed";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

test("a removed member comes back when the host invites him, not when he or a friend does", async () => {
  const service = await startTestService();
  const phones = ["13800000001", "13800000002", "13800000003"];
  const clients = await Promise.all(phones.map((phone) => service.signIn(phone)));
  const [organiser, removed, friend] = clients as [TestClient, TestClient, TestClient];
  const members = phones.map((mobile) => ({ name: mobile, mobile }));
  const { companies } = await seed(service.store, { companies: [{ key: "own", name: "Own", members }] });
  const { memberInfos } = await friend.ask(UserGroup.vmtgGrpmgrGetBookAddress, { companyId: companies.own ?? "" });
  const meetingid = service.meeting(organiser, { joinpasswd: "123456" });
  const invite = async (client: TestClient, ...invited: TestClient[]) => {
    const memberInfo = memberInfos?.memberInfo.filter(({ uid }) => invited.some((one) => one.uid === uid)) ?? [];
    return (await client.ask(MeetingService.vmtgMtgmgrMeetingInvite, { meetingid, memberInfos: { memberInfo } }))
      .rescode;
  };
  /** Only invitees see the meeting, and its password, from outside. */
  const seesPassword = async () => {
    const { meetingStatus } = await removed.ask(MeetingService.vmtgMtgmgrQueryMeeting, { meetingid });
    return meetingStatus?.ext.JoinPasswd === "123456";
  };

  await organiser.join(meetingid);
  for (const client of [removed, friend]) await client.join(meetingid, { JoinPasswd: "123456" });
  expect([await invite(removed, removed), await invite(friend, removed)]).toEqual([3630002, 0]);
  await organiser.ask(MeetingService.vmtgMtgmgrMeetingKickoff, { meetingid, member: removed.uid });
  expect([await invite(friend, removed), await seesPassword()]).toEqual([3630002, false]);

  await organiser.ask(MeetingService.vmtgMtgmgrUpdateMeetingHost, { meetingid, member: friend.uid });
  expect([await invite(friend, removed), await seesPassword()]).toEqual([0, true]);
});
