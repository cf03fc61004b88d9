import { type DescMessage, fromBinary, type MessageShape } from "@bufbuild/protobuf";
import * as pushed from "../../protocol/generated/broadcast_pb";
import { maskedText } from "../../protocol/maskedText";
import { PortixService, type PortixServicePushData, type PortixServiceUserGroup } from "../bridges/PortixService";
import { Listeners } from "../bridges/wire/Listeners";
import { KVConfig } from "../core/KVConfig";
import { KVLogger } from "../core/log/KVLogger";
import { pause } from "../platform/pause";

/** The pushes by the listener method that gets them, each with the name in its log line. */
const roomPushes = {
  onUpdateMeetingMemeberMedia: [pushed.VmtgMtgmgrUpdatemeetingMemberMediaSchema, "_onHandleMeetingMemberMediaChanged"],
  onMeetingOperateMediaInvite: [
    pushed.VmtgMtgmgrMeetingOperateMediaInviteNotifySchema,
    "_onHandleMeetingOperateMediaInviteNotify",
  ],
  onOwnerChanged: [pushed.VmtgMtgmgrUpdateMeetingHostSchema, "_onHandleOwerChanged"],
  onRoletypeChanged: [pushed.VmtgMtgmgrUpdateRoletypeSchema, "_onHandleRoletypeChanged"],
  onMeetingEnd: [pushed.VmtgMtgmgrMeetingEndSchema, "_onHandleMeetingEnd"],
  onMettingModeChanged: [pushed.VmtgMtgmgrUpdateMeetingModelSchema, "_onHandleModeChanged"],
  onPersonShareStatusChanged: [pushed.VmtgMtgmgrUpdateMeetingShareStatusSchema, "_onHandlePersonShareStatusChanged"],
  onUpdateAllMeetingMemberMedia: [pushed.VmtgMtgmgrUpdateAllMemberMediaSchema, "_onHandleUpdateAllMemberMedia"],
  onUpdateMeetingMemberShareAuthority: [
    pushed.VmtgMtgmgrUpdatemeetingMemberSharedSchema,
    "_onHandleShareStatusChanged",
  ],
  onMeetingHostExists: [pushed.VmtgMtgmgrMeetingHostExistSchema, "_onHandleMeetingHostExist"],
  onMeetingLock: [pushed.VmtgMtgmgrMeetingLockSchema, "_onHandleMeetingLock"],
  onMemberCallAuthRequest: [pushed.VmtgMtgmgrApplyMeetingMemberFAuthoritySchema, "_onApplyMeetingMemberFAuthority"],
  onApplyMemberStatusChange: [pushed.VmtgMtgmgrMemberApplyStatusChangeSchema, "_onApplyMeetingHostHandlerFAuthority"],
  onLayoutChange: [pushed.VmtgMtgmgrLayoutSchema, "_onLayoutChange"],
} as const;

const whiteBoardPushes = {
  onWhiteBoardCreateSession: [pushed.WhiteBoardCreateSessionNotifySchema, "_onHandlerWBBegin"],
  onWhiteBoardEnd: [pushed.WhiteBoardEndSessionNotifySchema, "_onHandleWBEnd"],
  onWhiteBoardLogin: [pushed.WhiteBoardLoginNotifySchema, "_onHandleWBLogin"],
  onWhiteBoardLogout: [pushed.WhiteBoardLoginOutNotifySchema, "_onHandleWBLogout"],
  onWBAuthChangeNotify: [pushed.WhiteBoardAuthNotifySchema, "_onHandleWBAuth"],
  onWBAddPageNotify: [pushed.WhiteBoardAddPageNotifySchema, "_onHandleWBAddPage"],
  onWBGoPageNotify: [pushed.WhiteBoardGoPageNotifySchema, "_onHandleWBJump"],
  onWBPaintNotify: [pushed.WhiteBoardPaintNotifySchema, "_onHandleWBPaint"],
  onWBRemovePaintNotify: [pushed.WhiteBoardRemovePaintNotifySchema, "_onHandleWBRemove"],
  onWBUndoNotify: [pushed.WhiteBoardUndoPaintNotifySchema, "_onHandleWBUndo"],
  onWBRebuildNotify: [pushed.WhiteBoardRebuildPageNotifySchema, "_onHandleWBRebuild"],
  onWBClearNotify: [pushed.WhiteBoardClearPaintNotifySchema, "_onHandleWBClear"],
  onWBRedo: [pushed.WhiteBoardRedoPaintNotifySchema, "_onHandleWBRedo"],
} as const;

type Pushes = Record<string, readonly [DescMessage, string]>;
type Events<Table extends Pushes> = {
  [Operation in keyof Table]?: (notify: MessageShape<Table[Operation][0]>) => void;
};

/** The servers' pushes about an open meeting. A listener implements only the methods that it needs. */
export type KVRoomEvents = Events<typeof roomPushes>;
export type KVWhiteBoardEvents = Events<typeof whiteBoardPushes>;

export type WhiteBoardNotify = MessageShape<(typeof whiteBoardPushes)[keyof typeof whiteBoardPushes][0]>;

/** A listener that passes all pushes of the whiteboard to one function. */
export function everyWhiteBoardPush(heard: (notify: WhiteBoardNotify) => void): KVWhiteBoardEvents {
  return Object.fromEntries(Object.keys(whiteBoardPushes).map((operation) => [operation, heard]));
}

type RoomListener = KVRoomEvents & KVWhiteBoardEvents;

/** By the message's name without its package, which is also the name of the push. */
const known = new Map(
  Object.entries<readonly [DescMessage, string]>({ ...roomPushes, ...whiteBoardPushes }).map(
    ([operation, [schema, log]]) => [schema.name, { operation: operation as keyof RoomListener, schema, log }],
  ),
);

const tag = "TBroadCast";
/** Sent all the time and without content, so it is not even logged. */
const idlePush = "257104";
const pauseAfterFailure = 2_000;

/** The listeners of the open room. */
let listeners: Listeners<RoomListener> | undefined;

function dispatch({ function: name, data }: PortixServicePushData): void {
  if (name === idlePush) return;
  KVLogger.logInfo(`fuctionName : ${name}`, tag);
  const push = known.get(name);
  if (!push) return;
  const notify = fromBinary(push.schema, data);
  KVLogger.logInfo(`${push.log}, notify = ${maskedText(notify)}`, "KVBroadcastDispatcher");
  listeners?.tell(push.operation, notify as never);
}

function groupsOf(roomId: string): PortixServiceUserGroup[] {
  return [{ mGrpType: KVConfig.getBroadcastType(), mGrpId: roomId }];
}

/** Logs the outcome and returns whether it succeeded. */
async function logged(asked: Promise<void>, what: string): Promise<boolean> {
  const failure = await asked.then(
    () => undefined,
    ({ message, sdkResCode }) => `失败:${message},${sdkResCode}`,
  );
  KVLogger.logInfo(`${what}${failure ?? "成功"}`, tag);
  return failure === undefined;
}

/** Retries until it succeeds: without pushes the room would miss everything that the host does. */
async function subscribe(roomId: string, isWanted: () => boolean): Promise<void> {
  while (isWanted() && !(await logged(PortixService.subscribeBroadcast(groupsOf(roomId)), "广播订阅")))
    await pause(pauseAfterFailure);
}

/** Passes the servers' pushes to the open room. */
export const KVBroadcastDispatcher = {
  /** Returns a function that stops it. A new room takes over the pushes, even if the last one has not stopped yet. */
  startReceive(roomId: string, ...heard: readonly RoomListener[]): () => void {
    const ofRoom = new Listeners<RoomListener>();
    for (const listener of heard) ofRoom.add(listener);
    listeners = ofRoom;
    let isOpen = true;
    void subscribe(roomId, () => isOpen);
    PortixService.startReceivingBroadcasts(dispatch);
    return () => {
      isOpen = false;
      void logged(PortixService.unsubscribeBroadcast(groupsOf(roomId)), "取消订阅");
      if (listeners !== ofRoom) return;
      PortixService.stopReceivingBroadcasts();
      listeners = undefined;
    };
  },
};
