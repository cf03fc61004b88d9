import { whiteboardLimits } from "../../../protocol/whiteboardLimits";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import type { BoardActs } from "../board/BoardActs";
import { isArea } from "../board/KVSvgPainter";
import { type Drawing, isRemoval, isWriting } from "../board/Paint";
import { WBLogger } from "../board/WBLogger";
import { pointTexts, readPoints, readText, readUndoRecord, textRecord, undoRecord } from "./savedRecords";

/** The preferences with the user's own drawings, and with those that he can undo. Only the latter have their ids. */
const drawingsKey = "wb_draw_data";
const undoKey = "wb_undo_data";

/** Marks the end of each stroke in a list of points. */
const gap = "null";

/** The lists of points and texts of one page. */
type Groups = Partial<Record<"wb_line" | "wb_area" | "wb_text", string[]>>;

interface Saved {
  /** Without their original ids. */
  readonly drawings: readonly Drawing[];
  readonly undoList: readonly Drawing[];
}

/** Saves the user's own drawings of a session on the phone, for when he comes back. */
export const WBHistoryUtil = {
  /** Replaces what was saved for other sessions. */
  async saveData(sessionId: string, acts: BoardActs): Promise<void> {
    const drawings: Record<number, Groups> = {};
    const undoLists: Record<number, string[]> = {};
    for (let page = 1; page <= whiteboardLimits.lastPage; page += 1) {
      drawings[page] = groupsOf(acts.drawings(page).filter(({ uid }) => uid === acts.ownUid));
      undoLists[page] = acts
        .undoList(page)
        .filter((paint): paint is Drawing => !isRemoval(paint.content))
        .flatMap((drawing, index) => undoRecord(drawing, index));
    }
    await Promise.all([
      LocalStorage.set(undoKey, JSON.stringify({ [sessionId]: undoLists })),
      LocalStorage.set(drawingsKey, JSON.stringify({ [sessionId]: drawings })),
    ]);
  },

  /** Returns empty lists if the saved data cannot be read. */
  async getData(sessionId: string, ownUid: string): Promise<Saved> {
    try {
      const [groups, undoLists] = await Promise.all([
        read<Groups>(drawingsKey, sessionId),
        read<string[]>(undoKey, sessionId),
      ]);
      return {
        drawings: Object.entries(groups).flatMap(([page, ofPage]) => drawingsOf(ofPage, Number(page), ownUid)),
        undoList: Object.values(undoLists)
          .flat()
          .flatMap((record) => readUndoRecord(record) ?? []),
      };
    } catch (error) {
      WBLogger.log(`The saved drawings cannot be read: ${error}`);
      return { drawings: [], undoList: [] };
    }
  },

  async removeSavedData(sessionId: string): Promise<void> {
    for (const key of [undoKey, drawingsKey]) {
      const saved = JSON.parse((await LocalStorage.get(key)) ?? "{}");
      if (!(sessionId in saved)) continue;
      delete saved[sessionId];
      await LocalStorage.set(key, JSON.stringify(saved));
    }
  },
};

async function read<OfPage>(key: string, sessionId: string): Promise<Record<string, OfPage>> {
  return JSON.parse((await LocalStorage.get(key)) ?? "{}")[sessionId] ?? {};
}

function groupsOf(drawings: readonly Drawing[]): Groups {
  const groups: Groups = {};
  const add = (name: keyof Groups, ...texts: string[]) => {
    groups[name] = [...(groups[name] ?? []), ...texts];
  };
  for (const drawing of drawings) {
    if (isWriting(drawing.content)) add("wb_text", ...textRecord(drawing));
    else add(isArea(drawing) ? "wb_area" : "wb_line", ...pointTexts(drawing), gap);
  }
  return groups;
}

function drawingsOf({ wb_line = [], wb_area = [], wb_text = [] }: Groups, pageId: number, uid: string): Drawing[] {
  const strokes: string[][] = [[]];
  for (const text of [...wb_line, ...wb_area]) {
    if (text === gap) strokes.push([]);
    else strokes.at(-1)?.push(text);
  }
  const contents = [...strokes.map(readPoints), ...wb_text.map((text) => readText(JSON.parse(text)))];
  return contents.flatMap((content, index) => (content ? { uid, pageId, paintId: -index, timeStamp: 0, content } : []));
}
