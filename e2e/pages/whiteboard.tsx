import { observable, runInAction, when } from "mobx";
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
import { KVPainter, prepareCanvas } from "../../app/whiteboard/board/KVPainter";
import type { Stroke } from "../../app/whiteboard/board/Paint";
import { parseSvg } from "../../app/whiteboard/board/SvgParser";
import { strokeOf } from "../../app/whiteboard/board/strokes";
import { boardHeight, boardWidth } from "../../app/whiteboard/board/WBUtil";
import { parseTextHtml } from "../../app/whiteboard/board/writings";
import { WhiteBoardWidget } from "../../app/whiteboard/page/WhiteBoardWidget";
import { KVWBRequestModel } from "../../app/whiteboard/session/KVWBRequestModel";
import { RoomWhiteboard } from "../../app/whiteboard/session/RoomWhiteboard";
import { createHost } from "../../host/createHost";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { enterAsGuest } from "../support/enterAsGuest";

const { MFWhiteboard } = MemberStatusFlag;

let board: RoomWhiteboard;

/** The whiteboard alone, in a meeting without the room's page. */
const whiteboard = {
  /** Joins as a guest. The first member is the host, who opens the board; the others join it. */
  async enter(uid: string, token: string, meetingId: string): Promise<boolean> {
    const { roomId, selfStatus } = await enterAsGuest(uid, token, meetingId);
    const own = observable({ authority: selfStatus?.MemberFAuthority ?? 0 });
    board = new RoomWhiteboard({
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
    const isReady = await (isHost ? board.create() : board.join());
    OrientationUtil.setLandscapeOrientation();
    wide(true);
    GlobalStatic.context.push({
      exitTime: 0,
      draw: () => (
        <WhiteBoardWidget
          board={board}
          isUnderBars={false}
          onBars={() => {}}
          onFinished={() => board.end(isHost)}
          onCloseMeeting={() => board.leave()}
        />
      ),
    });
    return isReady;
  },

  /** The host allows a member to draw, or forbids it. */
  async letDraw(meetingId: string, memberId: string, on: boolean): Promise<number | undefined> {
    const memberFAuthority = on ? MFWhiteboard : 0;
    return (await RoomRequestModel.updateMeetingMemberShareAuthority({ meetingId, memberId, memberFAuthority }))
      ?.rescode;
  },

  /** Draws this many strokes, on these pages in turn, and waits until the service has sent them all back. */
  async fill(strokes: number, pages: readonly number[]): Promise<void> {
    const { session } = board;
    if (!session) throw new Error("There is no board");
    const { acts } = session;
    for (const [place, content] of scribbles(strokes).entries())
      session.add(content, pages[place % pages.length] as number);
    await when(() => pages.every((page) => acts.drawings(page).every((drawing) => acts.isHeard(drawing))));
  },

  /** The time to paint a page of received strokes, and the same paths on a bare canvas. */
  paint(strokes: number): { ours: number; bare: number } {
    const drawings = scribbles(strokes).map((content, paintId) => {
      return { uid: "1", pageId: 1, paintId, timeStamp: paintId, content };
    });
    const area = { width: 1280, height: 720 };
    const canvas = document.createElement("canvas");
    const ours = timeOf(canvas, () => new KVPainter(canvas, "2").paint(drawings, area));
    const other = document.createElement("canvas");
    const bare = timeOf(other, () => {
      const context = prepareCanvas(other, area, devicePixelRatio);
      context.scale(area.width / boardWidth, area.height / boardHeight);
      context.lineCap = context.lineJoin = "round";
      context.lineWidth = pen.width;
      context.strokeStyle = `#${pen.color}`;
      for (const { content } of drawings) context.stroke(new Path2D(content.svg.split('d="')[1]?.split('"')[0]));
    });
    return { ours, bare };
  },

  /** Requests all drawings, and ignores them. */
  async catchUp(): Promise<void> {
    const { session } = board;
    if (!session) throw new Error("There is no board");
    const { getIntervalNotify } = KVWBRequestModel.of(session);
    for (let next = 0, isBehind = true; isBehind; ) {
      const answer = await getIntervalNotify(next, -1);
      next = Number(answer?.notifyList.at(-1)?.sequence) + 1;
      isBehind = next <= Number(answer?.lastSequence);
    }
  },

  /** Rejoins the running session, and waits until everything is drawn. */
  async join(): Promise<void> {
    await board.join();
    await when(() => board.session?.hasHistory === true);
  },

  /** How the board reads documents from others. Undefined for those it cannot read. */
  read: (documents: readonly string[]) =>
    documents.map((document) => {
      try {
        return /^<(svg|!DOCTYPE svg)/.test(document) ? parseSvg(document) : parseTextHtml(document);
      } catch {
        return undefined;
      }
    }),
};

const pen = { color: "FF0000", width: 16 };

/** Curves of a hundred points each, spread over the board. */
function scribbles(strokes: number): Stroke[] {
  return Array.from({ length: strokes }, (_, stroke) => {
    const points = Array.from({ length: 100 }, (_, step) => ({
      x: ((stroke * 397) % 7000) + step * 10,
      y: ((stroke * 211) % 4000) + 200 + 150 * Math.sin(step / 8 + stroke),
    }));
    return strokeOf(points, "line", pen, { width: boardWidth, height: boardHeight });
  });
}

/** Reading a pixel makes the browser paint at once. */
function timeOf(canvas: HTMLCanvasElement, work: () => void): number {
  const begin = performance.now();
  work();
  canvas.getContext("2d")?.getImageData(0, 0, 1, 1);
  return performance.now() - begin;
}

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
