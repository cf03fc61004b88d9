import { fromBinary, type MessageShape } from "@bufbuild/protobuf";
import { file_broadcast } from "../../../protocol/generated/broadcast_pb";
import type { NotifySchema } from "../../../protocol/generated/whiteboard_pb";
import type { WhiteBoardNotify } from "../../requests/KVBroadcastDispatcher";
import type { BoardActs } from "../board/BoardActs";
import { readPaintStream } from "../board/paintStream";
import { WBLogger } from "../board/WBLogger";

interface Board {
  readonly acts: BoardActs;
  turnTo(page: number, sequence: number): void;
}

/** Applies a notify to the board. A broken one is logged and ignored. */
export function applyNotify(board: Board, notify: WhiteBoardNotify): void {
  guarded(notify, () => apply(board, notify));
}

const known = new Map(file_broadcast.messages.map((schema) => [schema.name, schema]));

/** The same for a notify from the service's history. */
export function applyKept(board: Board, kept: MessageShape<typeof NotifySchema>): void {
  const schema = known.get(kept.notifyName);
  if (schema) guarded(kept, () => apply(board, fromBinary(schema, kept.notifyData) as WhiteBoardNotify));
}

function guarded({ sequence }: { sequence: bigint }, work: () => void): void {
  try {
    work();
  } catch (error) {
    WBLogger.log(`Notify ${sequence} is passed over: ${error}`);
  }
}

function apply(board: Board, notify: WhiteBoardNotify): void {
  const { acts } = board;
  const sequence = Number(notify.sequence);
  switch (notify.$typeName) {
    case "broadcast.WhiteBoardGoPageNotify":
      board.turnTo(Number(notify.pageId), sequence);
      break;
    case "broadcast.WhiteBoardPaintNotify": {
      const content = readPaintStream(notify.paintStream);
      if (content) acts.paint({ ...nameOf(notify), timeStamp: Number(notify.timeStamp), content }, sequence);
      break;
    }
    case "broadcast.WhiteBoardUndoPaintNotify":
      acts.undo(nameOf(notify), sequence);
      break;
    case "broadcast.WhiteBoardRedoPaintNotify":
      acts.redo(nameOf(notify), sequence);
      break;
    case "broadcast.WhiteBoardClearPaintNotify":
      acts.clear(Number(notify.pageId), sequence);
      break;
  }
}

const nameOf = ({ uid, pageId, paintId }: { uid: string; pageId: bigint; paintId: bigint }) => ({
  uid,
  pageId: Number(pageId),
  paintId: Number(paintId),
});
