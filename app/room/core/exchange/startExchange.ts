import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { unawaited } from "../../../core/log/KVLogger";
import { KVBroadcastDispatcher, type KVWhiteBoardEvents } from "../../../requests/KVBroadcastDispatcher";
import type { CommonDataModel } from "../state/CommonDataModel";
import { ChatRoomObserver, type PutOut } from "./ChatRoomObserver";
import { followState } from "./followState";
import type { RoomLoader } from "./RoomLoader";
import { type RoomNews, roomBroadcastProxy } from "./roomBroadcastProxy";

/**
 * Loads the state of an open room, and keeps it up to date with the chat room, the servers and the media engine.
 * Returns a function that stops it; later events for this room are ignored.
 */
export function startExchange(
  room: CommonDataModel,
  loader: RoomLoader,
  news: RoomNews & PutOut,
  ...whiteboard: readonly KVWhiteBoardEvents[]
): () => void {
  const observer = new ChatRoomObserver(room, loader, news);
  const stopFollowing = followState(room);
  const stopReceiving = KVBroadcastDispatcher.startReceive(
    room.roomId,
    roomBroadcastProxy(room, loader, news),
    ...whiteboard,
  );
  PortixChatto.addChatRoomMemberObserver(observer);
  PortixChatto.addChannelStateObserver(observer);
  unawaited(loader.refreshData(), "CommonDataModel");
  return () => {
    PortixChatto.removeChatRoomMemberObserver(observer);
    PortixChatto.removeChannelStateObserver(observer);
    stopReceiving();
    stopFollowing();
  };
}
