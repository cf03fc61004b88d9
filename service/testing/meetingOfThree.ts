import { startTestService, type TestService } from "./testService";

/** A meeting with a host and two members, one of them a guest. The events of their joins are over. */
export async function meetingOfThree(
  changes?: Parameters<typeof startTestService>[0],
  template?: Parameters<TestService["meeting"]>[1],
) {
  const service = await startTestService(changes);
  const a = await service.signIn("13800000001");
  const b = await service.signIn("13800000002");
  const c = await service.guest();
  const room = service.meeting(a, template);
  for (const client of [a, b, c]) await client.join(room);
  await a.event("didJoinMembers", ({ members }) => JSON.stringify(members).includes(c.uid));
  for (const client of [a, b, c]) client.received.length = 0;
  return { service, room, a, b, c };
}
