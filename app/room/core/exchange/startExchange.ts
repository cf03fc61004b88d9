import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVBroadcastDispatcher } from "../../../requests/KVBroadcastDispatcher";
import type { CommonDataModel } from "../state/CommonDataModel";
import { ChatRoomObserver, type PutOut } from "./ChatRoomObserver";
import { followState } from "./followState";
import type { RoomLoader } from "./RoomLoader";
import { type RoomNews, roomBroadcastProxy } from "./roomBroadcastProxy";

/**
 * Keeps the state of an open room in line with its chat room, the servers and the media engine. The answer ends it, and
 * nothing that still comes for this room has any effect from then on.
 */
export function startExchange(room: CommonDataModel, loader: RoomLoader, news: RoomNews & PutOut): () => void {
  const observer = new ChatRoomObserver(room, loader, news);
  const stopFollowing = followState(room);
  const stopReceiving = KVBroadcastDispatcher.startReceive(room.roomId, roomBroadcastProxy(room, loader, news));
  PortixChatto.addChatRoomMemberObserver(observer);
  PortixChatto.addChannelStateObserver(observer);
  return () => {
    PortixChatto.removeChatRoomMemberObserver(observer);
    PortixChatto.removeChannelStateObserver(observer);
    stopReceiving();
    stopFollowing();
  };
}
