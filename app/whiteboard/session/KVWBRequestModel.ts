import type { DescMessage, MessageInitShape, MessageShape } from "@bufbuild/protobuf";
import { type ServerFunction, WhiteBoardService } from "../../../protocol/catalogue";
import { TerminalType } from "../../../protocol/generated/whiteboard_pb";
import { KVConfig } from "../../core/KVConfig";
import { isIOS } from "../../platform/device/platformKind";
import { send, toNothing } from "../../requests/send";
import type { Paint, PaintName } from "../board/Paint";
import { writePaintStream } from "../board/paintStream";
import { WBLogger } from "../board/WBLogger";

/** Callers check the result code. Returns undefined if there was no answer. */
async function ask<Request extends DescMessage, Response extends DescMessage>(
  called: ServerFunction<Request, Response>,
  fields: object,
): Promise<MessageShape<Response> | undefined> {
  const common: object = { appId: KVConfig.getAppID(), msgSec: BigInt(Date.now()) };
  const answer = await send(called, { ...common, ...fields } as MessageInitShape<Request>).catch(toNothing);
  const code = answer && (answer as unknown as { rescode: number }).rescode;
  WBLogger.log(`${called.name} : rescode : ${code ?? "no answer"}`);
  return answer;
}

const device = () => ({ termType: isIOS() ? TerminalType.IOS : TerminalType.ANDROID, appName: KVConfig.getAppName() });

/** The requests to the whiteboard's server that need no session. */
export const KVWBRequestModel = {
  createWhiteBoard: (roomId: string) =>
    ask(WhiteBoardService.vmtgWhiteBoardCreateSession, { roomId, topic: "meeting", ...device() }),

  loginWhiteBoard: (roomId: string) => ask(WhiteBoardService.vmtgWhiteBoardLogin, { roomId, ...device() }),

  /** The requests for one session. */
  of: (session: { readonly roomId: string; readonly sessionId: string }) => ({
    addPage: (page: number) =>
      ask(WhiteBoardService.vmtgWhiteBoardAddPage, { ...session, pageId: BigInt(page), pageDesc: `page${page}` }),

    getWhiteBoardSession: () => ask(WhiteBoardService.vmtgWhiteBoardGetSession, session),

    whiteBoardGo: (page: number) => ask(WhiteBoardService.vmtgWhiteBoardGoPage, { ...session, pageId: BigInt(page) }),

    /** Both numbers are included; -1 is the newest. */
    getIntervalNotify: (beginSeq: number, endSeq: number) =>
      ask(WhiteBoardService.vmtgWhiteBoardGetIntervalNotify, {
        ...session,
        beginSeq: BigInt(beginSeq),
        endSeq: BigInt(endSeq),
      }),

    startHearbeat: () => ask(WhiteBoardService.vmtgWhiteBoardHeartbeat, { ...session, ...device() }),

    whiteBoardPaint: ({ pageId, paintId, timeStamp, content }: Paint) =>
      ask(WhiteBoardService.vmtgWhiteBoardPaint, {
        ...session,
        pageId: BigInt(pageId),
        data: { paintId: BigInt(paintId), timeStamp: BigInt(timeStamp), paintStream: writePaintStream(content) },
      }),

    whiteBoardUndo: ({ pageId, paintId }: PaintName) =>
      ask(WhiteBoardService.vmtgWhiteBoardUndoPaint, { ...session, pageId: BigInt(pageId), paintId: BigInt(paintId) }),

    endWhiteBoard: () => ask(WhiteBoardService.vmtgWhiteBoardEndSession, { ...session, reason: "" }),

    logoutWhiteBoard: () => ask(WhiteBoardService.vmtgWhiteBoardLoginOut, session),
  }),
};

export type SessionRequests = ReturnType<typeof KVWBRequestModel.of>;
