import type { Page } from "../../core/navigation/PageStack";
import { openMemberList } from "../../room/controls/members/MemberList";
import type { RoomController } from "../../room/core/RoomController";
import { RoomProvider } from "../../room/core/RoomProvider";

/** A meeting without members. */
const dataModel = {
  members: { onlineList: [], speakingList: [] },
  requests: { requestingList: [], applyListRedDot: false },
};

/** The room's member list without a room. */
export function emptyMemberList(): Page {
  const { draw } = openMemberList();
  return { draw: () => <RoomProvider value={{ dataModel } as unknown as RoomController}>{draw()}</RoomProvider> };
}
