/*
 * Turns meeting actions into numbered analytics events. `event` fixes the id and label of each
 * one, and an optional function maps the caller's arguments to key1, key2 and so on. What a key
 * means depends on its event: key3 is a failure code in one and a source in another, so keys
 * cannot be compared across events. `KVReporter` then sends booleans as "1" or "0", null as "null"
 * and other values as texts, drops undefined keys, and keeps only `Unchanged` values as numbers.
 */
import { event, Unchanged } from "./KVReporter";

/**
 * A number and its text give the same report, 5 and "5" both being sent as "5", unless the number
 * is wrapped in `Unchanged`.
 */
type Code = number | string;
/** 1 is a success. */
type Result = number;

/** A failure also contains its code. */
const resultOf = (result: Result, code: Code | Unchanged | undefined) => ({
  key2: result,
  key3: result === 1 ? undefined : (code ?? null),
});

/**
 * Success and failure fill different keys. Result 1 with status 2 gives key2 "1" and key4 "2",
 * while result 2 with code 5 and status 2 gives key2 "2" and key3 "5" and drops the status. A
 * success without a status still sends key4 as "null", because only undefined removes a key.
 * `reportWbClick` does not use this function, since it sends the status after a failure too.
 */
const deviceClick = (result: Result, { code, status }: { code?: Code; status?: number } = {}) => ({
  ...resultOf(result, code),
  key4: result === 1 ? (status ?? null) : undefined,
});

/** What people do with meetings, outside and inside the room. */
export const KVMeetingReport = {
  reportHomeShow: event("10201/0001"),
  reportArrangeMeetingClick: event("10201/0002"),
  /** 1 left the form, 2 confirmed it. */
  reportArrangeMeetingAlertClick: event("10201/0003", (choice: 1 | 2) => ({ key3: choice })),
  reportQuickStart: event("10201/0004"),
  reportJoinMeeting: event("10201/0005"),
  /** 1 joined, 2 left the page. */
  reportJoinMeetingAlert: event("10201/0006", (choice: 1 | 2) => ({ key3: choice })),
  reportJoinCallbackShow: event("10201/0007", (result: Result, { code }: { code?: Code } = {}) =>
    resultOf(result, code),
  ),

  /** Role: 1 host, 2 member. Kind: 1 with picture, 2 audio only. */
  reportInMeeting: event("10301/0001", (role: 1 | 2, kind: 1 | 2, source: number, meetingId: string) => ({
    key1: role,
    key2: kind,
    key3: source,
    key4: meetingId,
  })),
  reportCameraClick: event("10301/0002", deviceClick),
  reportMicphoneClick: event("10301/0003", deviceClick),
  reportShareClickShow: event("10301/0004"),
  reportScreenShareClick: event("10301/0005", deviceClick),
  reportWbClick: event("10301/0006", (result: Result, { code, status }: { code?: Code; status?: number } = {}) => ({
    ...resultOf(result, code),
    key4: status ?? null,
  })),
  reportOnlineListClick: event("10301/0009"),
  reportExitClick: event("10301/0010"),
  /** 1 left, 2 ended the meeting. */
  reportExitAlertClick: event("10301/0011", (choice: 1 | 2) => ({ key3: choice })),
  /** As `reportInMeeting`. `end`: 1 left, 2 ended by the server. */
  reportLeaveRoomClick: event(
    "10301/0012",
    (role: 1 | 2, kind: 1 | 2, source: number, meetingId: string, seconds: number, end: 1 | 2) => ({
      key1: role,
      key2: kind,
      key3: source,
      key4: meetingId,
      key5: seconds,
      key6: end,
    }),
  ),
  reportNewMeetingPageShown: event("10301/0013"),

  reportNewMeetingCreateButtonClick: event(
    "10701/0001",
    (meeting: {
      /**
       * Sent in key1, as in the result event of the same form, so the two can be matched.
       */
      meetingId: string;
      /**
       * Counted from 0 here but from 1 in the report: 0 is sent as "1".
       */
      cycle: number;
      /**
       * Only whether there is a password is reported, as "1" or "0", not the password itself.
       */
      hasPassword: boolean;
      /**
       * Goes to key5, because key4 is the constant 1.
       */
      isMuteOnJoin: boolean;
      /**
       * True means off, the reverse of `camera` in `reportNewMeetingJoinButtonClick`.
       */
      isCameraOffOnJoin: boolean;
      /**
       * Sent as given, with no conversion, whereas the join event takes seconds.
       */
      milliseconds: number;
    }) => ({
      key1: meeting.meetingId,
      key2: meeting.cycle + 1,
      key3: meeting.hasPassword,
      key4: 1,
      key5: meeting.isMuteOnJoin,
      key6: meeting.isCameraOffOnJoin,
      key7: meeting.milliseconds,
    }),
  ),
  reportNewMeetingCreatePageShown: event("10701/0002"),
  reportNewCreateResult: event("10701/0003", (meetingId: string, result: Result, code: number) => ({
    key1: meetingId,
    ...resultOf(result, new Unchanged(code)),
  })),

  reportNewMeetingInfoShown: event("10801/0001", (meetingId: string, clickFrom: number, seconds: number) => ({
    key1: meetingId,
    key2: clickFrom,
    key3: seconds,
  })),
  reportNewMeetingInfoClickEdit: event("10801/0002"),
  reportNewMeetingInfoClickJoin: event("10801/0003"),
  /** 1 WeChat, 2 a copied link, 3 DingTalk, 4 QQ. */
  reportNewMeetingInfoClickShare: event("10801/0004", (channel: 1 | 2 | 3 | 4) => ({ key1: channel })),

  /** `camera` is true if the camera is on, but `microphone` is true if the microphone is off. */
  reportNewMeetingJoinButtonClick: event(
    "10901/0001",
    (join: {
      /**
       * Also key1 of `reportNewMeetingJoinResult`, which connects the click with its outcome.
       */
      meetingId: string;
      isUser: boolean;
      /**
       * Null is sent as the text "null", so key3 is present either way.
       */
      from: number | null;
      camera: boolean;
      /**
       * With both devices off, key4 is "0" and key5 is "1".
       */
      microphone: boolean;
      oldNick: string;
      /**
       * Null keeps key7 in the report as "null"; undefined would remove it.
       */
      nick: string | null;
      seconds: number;
    }) => ({
      key1: join.meetingId,
      key2: join.isUser,
      key3: join.from,
      key4: join.camera,
      key5: join.microphone,
      key6: join.oldNick,
      key7: join.nick,
      key8: join.seconds,
    }),
  ),
  /** Here 0 is a failure. */
  reportNewMeetingJoinResult: event("10901/0003", (meetingId: string, result: 0 | 1, code: number) => ({
    key1: meetingId,
    ...resultOf(result, new Unchanged(code)),
  })),

  reportNewMeetingAgendaShown: event("20101/0001"),
  reportNewMeetingAgendaClickInvite: event("20101/0002", (meetingId: string) => ({ key1: meetingId })),
  reportNewMeetingAgendaClickJoin: event("20101/0003", (meetingId: string) => ({ key1: meetingId })),

  reportNewMeetingMePageShown: event("20201/0001"),
  reportNewMeetingMeClickMyRoom: event("20201/0002"),
  reportNewMeetingMeClickAvatar: event("20201/0003"),
  reportNewMeetingMeClickSetting: event("20201/0005"),
  reportNewMeetingMeClickInvite: event("20201/0006"),
  reportNewMeetingMeClickFeedback: event("20201/0007"),
  reportNewMeetingMeClickContact: event("20201/0008"),
  reportAILaboratory: event("20201/0009"),

  reportChatSendClick: event("50101/0001", ({ toEveryOne = true }: { toEveryOne?: boolean } = {}) => ({
    key1: toEveryOne ? 1 : 2,
  })),
  reportChatSettingSwitch: event("50201/0001", ({ isOpen = true }: { isOpen?: boolean } = {}) => ({ key1: isOpen })),
};
