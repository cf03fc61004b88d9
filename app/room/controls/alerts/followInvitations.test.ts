import { afterEach, expect, test, vi } from "vitest";
import { VmtgMtgmgrUpdatemeetingMemberMediaSchema } from "../../../../protocol/generated/broadcast_pb";
import { ActionType } from "../../../../protocol/generated/global_pb";
import { CommonAlert } from "../../../core/CommonAlert";
import { PageStack } from "../../../core/navigation/PageStack";
import { openTestRoom } from "../../core/exchange/testRoom";
import { switchMic } from "../../core/ownDevices";
import type { RoomController } from "../../core/RoomController";
import { followInvitations } from "./followInvitations";

/** The user "7" in a room, with both devices off, and the events of the tests. */
async function enter() {
  const meeting = openTestRoom();
  await meeting.settle();
  Object.assign(meeting.server, { OperateMediaInvite: () => ({}) });
  const { room: dataModel, push } = meeting;
  dataModel.userHardwareState.change({ isMicOff: true, isCameraOff: true });
  const context = new PageStack();
  context.push({ draw: () => null });
  const showAlert = vi.spyOn(CommonAlert, "showAlert");
  const stop = followInvitations({ dataModel, context, exit: { isLeavingRoom: false } } as unknown as RoomController);
  const tellRights = (memberFAuthority: number, rescode = ActionType.EMPTY_ACTION) =>
    push(VmtgMtgmgrUpdatemeetingMemberMediaSchema, { member: "7", memberFAuthority, rescode });
  const answer = (name: "cancel" | "confirm") => {
    context.pop();
    showAlert.mock.lastCall?.[0][name]?.();
  };
  const events = {
    "invites to speak": () => tellRights(3, ActionType.Meeting_HostInviteAudio),
    "invites to be seen": () => tellRights(3, ActionType.Meeting_HostInviteVideo),
    "takes the microphone": () => tellRights(2, ActionType.MEMBER_AUDIO_FORBIDDEN),
    "takes the camera": () => tellRights(1, ActionType.MEMBER_VIDEO_FORBIDDEN),
    yes: () => answer("confirm"),
    later: () => answer("cancel"),
    "back key": () => context.pop(),
    "switches the microphone on in the bar": () => switchMic(dataModel, false),
    "leaves the room": () => {
      stop();
      context.pop();
    },
  };
  const shown = () => {
    const { content = "" } = showAlert.mock.lastCall?.[0] ?? {};
    return context.canPop ? /microphone|camera/.exec(content)?.[0] : "none";
  };
  return { events, shown, settle: meeting.settle, devices: dataModel.userHardwareState };
}

type Event = keyof Awaited<ReturnType<typeof enter>>["events"];
type Shown = "microphone" | "camera" | "none";

afterEach(() => vi.restoreAllMocks());

test.each<{ name: string; road: [Event, Shown][] }>([
  {
    name: "the second invitation waits until the first is answered",
    road: [
      ["invites to be seen", "camera"],
      ["invites to speak", "camera"],
      ["later", "microphone"],
      ["yes", "none"],
    ],
  },
  {
    name: "the back key closes one invitation, but not later ones",
    road: [
      ["invites to speak", "microphone"],
      ["invites to be seen", "microphone"],
      ["back key", "camera"],
      ["back key", "none"],
      ["invites to speak", "microphone"],
    ],
  },
  {
    name: "losing a right also ends its invitation, whether shown or waiting",
    road: [
      ["invites to speak", "microphone"],
      ["takes the microphone", "none"],
      ["invites to speak", "microphone"],
      ["invites to be seen", "microphone"],
      ["takes the camera", "microphone"],
      ["yes", "none"],
    ],
  },
  {
    name: "there is no invitation for a device that is on",
    road: [
      ["invites to speak", "microphone"],
      ["switches the microphone on in the bar", "none"],
      ["invites to speak", "none"],
      ["invites to be seen", "camera"],
    ],
  },
  {
    name: "leaving the room ends all invitations",
    road: [
      ["invites to speak", "microphone"],
      ["invites to be seen", "microphone"],
      ["leaves the room", "none"],
    ],
  },
])("$name", async ({ road }) => {
  const { events, shown, settle } = await enter();
  const seen: [Event, string | undefined][] = [];
  for (const [event] of road) {
    await events[event]();
    await settle();
    seen.push([event, shown()]);
  }
  expect(seen).toEqual(road);
});

test("accepting switches the microphone on, even if the host has asked twice", async () => {
  const { events, settle, devices } = await enter();
  await events["invites to speak"]();
  await events["invites to speak"]();
  events.yes();
  await settle();
  expect(devices.isMicOff).toBe(false);
});
