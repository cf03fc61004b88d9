import { observable, runInAction } from "mobx";
import { drawPages } from "../../app/components/look/drawPages";
import { hasBits } from "../../app/core/bits";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { OrientationUtil } from "../../app/core/phone/OrientationUtil";
import { SupportedLanguage } from "../../app/core/texts/SupportedLanguage";
import { connectHost } from "../../app/platform/channels/channels";
import { wide } from "../../app/platform/frame/frame";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { KVBroadcastDispatcher } from "../../app/requests/KVBroadcastDispatcher";
import { RoomRequestModel } from "../../app/requests/RoomRequestModel";
import { parseSvg } from "../../app/whiteboard/board/SvgParser";
import { parseTextHtml } from "../../app/whiteboard/board/writings";
import { WhiteBoardWidget } from "../../app/whiteboard/page/WhiteBoardWidget";
import { RoomWhiteboard } from "../../app/whiteboard/session/RoomWhiteboard";
import { createHost } from "../../host/createHost";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { enterAsGuest } from "../support/enterAsGuest";

const { MFWhiteboard } = MemberStatusFlag;

/** The whiteboard alone, in a meeting without a room's page. */
const whiteboard = {
  /** Takes a guest's seat. The first one in is the host, who opens the board; the others join it. */
  async enter(uid: string, token: string, meetingId: string): Promise<boolean> {
    const { roomId, selfStatus } = await enterAsGuest(uid, token, meetingId);
    const own = observable({ authority: selfStatus?.MemberFAuthority ?? 0 });
    const board = new RoomWhiteboard({
      roomId,
      get mayDraw() {
        return hasBits(own.authority, MFWhiteboard);
      },
    });
    KVBroadcastDispatcher.startReceive(roomId, board.pushes, {
      onUpdateMeetingMemberShareAuthority: ({ member, memberFAuthority }) =>
        runInAction(() => {
          if (member === uid) own.authority = memberFAuthority;
        }),
      onPersonShareStatusChanged: ({ uid: sharer, operType }) => {
        if (operType !== 0) board.end();
        else if (sharer !== uid) void board.join();
      },
    });
    const share = { meetingId, isStart: true, shareType: MFWhiteboard };
    const isHost = board.mayDraw && (await RoomRequestModel.updateMeetingShareStatus(share))?.rescode === 0;
    const stands = await (isHost ? board.create() : board.join());
    OrientationUtil.setLandscapeOrientation();
    wide(true);
    GlobalStatic.context.push({
      exitTime: 0,
      draw: () => (
        <WhiteBoardWidget board={board} onFinished={() => board.end()} onCloseMeeting={() => board.leave()} />
      ),
    });
    return stands;
  },

  /** The host lets somebody draw, or no more. */
  async letDraw(meetingId: string, memberId: string, on: boolean): Promise<number | undefined> {
    const memberFAuthority = on ? MFWhiteboard : 0;
    return (await RoomRequestModel.updateMeetingMemberShareAuthority({ meetingId, memberId, memberFAuthority }))
      ?.rescode;
  },

  /** What the board makes of documents of others. Nothing of those that it cannot read. */
  read: (documents: readonly string[]) =>
    documents.map((document) => {
      try {
        return document.startsWith("<svg") ? parseSvg(document) : parseTextHtml(document);
      } catch {
        return undefined;
      }
    }),
};

declare global {
  interface Window {
    whiteboard: typeof whiteboard;
  }
}

const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
connectHost(createHost());
await SupportedLanguage.load();
GlobalStatic.context.push({ draw: () => <h1>Home</h1> });
drawPages(root);
window.whiteboard = whiteboard;
