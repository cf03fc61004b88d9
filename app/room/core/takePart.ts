import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVLogger, printCostTime, unawaited } from "../../core/log/KVLogger";
import type { RoomFacts } from "../../core/navigation/doors";
import { LocalDataManager } from "../../core/preferences/LocalDataManager";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { signedIn } from "../../core/signedIn";
import { devices as phoneDevices } from "../../platform/device/devices";
import { pause } from "../../platform/pause";
import { askTwice } from "../../requests/askTwice";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { keptName } from "../../session/keptName";
import { UserModel } from "../../session/UserModel";
import { configSelfState } from "./configSelfState";
import type { RoomLoader } from "./exchange/RoomLoader";
import type { RoomDialogs } from "./RoomDialogs";
import type { RoomExit } from "./RoomExit";
import type { RoomMedia } from "./RoomMedia";
import type { StayReport } from "./StayReport";
import type { CommonDataModel } from "./state/CommonDataModel";

const tag = "kRoomControllerTag";

/** The parts of the room that joining needs. */
interface Room {
  readonly facts: RoomFacts;
  readonly dataModel: CommonDataModel;
  readonly media: RoomMedia;
  readonly loader: RoomLoader;
  readonly dialogs: RoomDialogs;
  readonly exit: RoomExit;
  readonly stay: StayReport;
}

/**
 * Joins the sound and picture of the open room. The others are seen and heard while the user is still asked about his
 * own devices. He may leave at any time, so each step first checks whether he is still here.
 */
export async function takePart(room: Room): Promise<void> {
  const { dataModel, facts, exit } = room;
  KVLogger.logInfo("start join room", "TRoom");
  KVLogger.logInfo(`user choise: isCloseMic: ${facts.closeMic}, isCloseCamera: ${facts.closeCamera}`, tag);
  const devicesReady = readyDevices(room).catch((error) => KVLogger.logError(String(error), tag));
  const start = performance.now();
  // Both at once: on a phone's line each answer takes a tenth of a second and more.
  const joining = joinMedia(room, facts.ticket);
  const answer = await askUntilAnswered(exit, () => RoomRequestModel.reqMeetingMemberInfo(facts));
  if (exit.isLeavingRoom || answer?.rescode !== 0 || !answer.memberStatus) {
    dataModel.change({ isJoining: false });
    // A user who has left may be in the next meeting by now, which has the same engine.
    if ((await joining) === 0 && !exit.isLeavingRoom) room.media.leaveRoom();
    return;
  }
  printCostTime(start, "QueryMeetingTime");
  dataModel.applyStatus(answer.memberStatus);
  unawaited(sonariJoinRoom(room, joining), tag);
  unawaited(room.loader.queryMeetingInfo(), tag);
  room.stay.joined();
  if (signedIn.isAnonymous && facts.source === "fromLink" && !facts.nick) askForName(room);

  await devicesReady;
  if (exit.isLeavingRoom) return;
  await configSelfState({
    dataModel,
    wishes: facts,
    startStatus: answer.memberStatus.MemberFStatus,
    dialogs: room.dialogs,
    hasLeft: () => exit.isLeavingRoom,
    isAskedToLeave: () => exit.isAsking,
    publish: () => room.media.pushLocalStream(),
  });
  room.stay.devicesSettled();
}

/** Retries until the connection is back, however long that takes, or until the user leaves. */
async function askUntilAnswered<Answer>(
  exit: RoomExit,
  ask: () => Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  for (;;) {
    const answer = await askTwice(ask);
    if (answer !== undefined || exit.isLeavingRoom) return answer;
    await pause(1000);
  }
}

/** Reads the user's settings, and asks for permission to use the devices if needed. Until then both stay off. */
async function readyDevices({ dataModel, exit }: Room): Promise<void> {
  const devices = dataModel.userHardwareState;
  dataModel.change({ isCameraAlertShowing: true });
  const settings = LocalDataManager.localDataManager;
  devices.change({ isBeautyOff: await settings.getBeautyOff(), isMirrorOff: await settings.getMirrorOff() });
  await devices.checkPermission();
  // Permission opens the devices. If the user is already in another meeting, they are left open for that one.
  if (exit.isLeavingRoom && !meetingRoomManager.inMeeting) phoneDevices.closeUnused();
}

async function sonariJoinRoom(room: Room, joining: Promise<number>): Promise<void> {
  const start = performance.now();
  let code = await joining;
  // The line may have been down, or the ticket may have expired while the room's code was loaded.
  if (code !== 0 && !room.exit.isLeavingRoom) code = await joinMedia(room);
  room.dataModel.change({ isJoining: false });
  if (room.exit.isLeavingRoom) {
    // The user left before the join was done, so the media room must be left here.
    if (code === 0) room.media.leaveRoom();
    return;
  }
  printCostTime(start, "sonariJoinRoom");
  KVMetricsReporter.reportSonariJoinRoom(code === 0);
  if (code === 0) return;
  KVLogger.logInfo("join Sonari failed", tag);
  room.exit.leaveAndTell("join sonari failed");
}

/** Returns the engine's code: 0 means success, and -1 that there was no answer. */
async function joinMedia({ facts, media, exit }: Room, ticket?: Promise<string | undefined>): Promise<number> {
  try {
    const token = (await ticket) ?? (await askTwice(() => UserModel.userModelStore.opt)) ?? "";
    if (exit.isLeavingRoom) return -1;
    media.setConfig();
    return await media.joinRoom({ token, roomName: facts.channelId, uid: signedIn.uid });
  } catch (error) {
    KVLogger.logError(String(error), tag);
    return -1;
  }
}

/** A guest who joins by a link has not been asked for his name yet. */
function askForName({ dialogs, dataModel, loader }: Room): void {
  dialogs.askForName({
    defaultName: dataModel.self.userName,
    onCheckNameIsValid: (name, dialog) => {
      loader.setChatRoomNick(name);
      // Also the name that he was given, if he has confirmed it: he must not be asked again after a reload.
      keptName.keep(dataModel.meetingId, name);
      dialog.remove();
    },
  });
}
