import { create, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import type { GenMessage } from "@bufbuild/protobuf/codegenv2";
import { expect, test } from "vitest";
import * as pushed from "../../../protocol/generated/broadcast_pb";
import { NotifySchema } from "../../../protocol/generated/whiteboard_pb";
import type { WhiteBoardNotify } from "../../requests/KVBroadcastDispatcher";
import { BoardActs } from "../board/BoardActs";
import type { Content, Paint } from "../board/Paint";
import { writePaintStream } from "../board/paintStream";
import { applyKept, applyNotify } from "./applyNotify";

type Told = { schema: GenMessage<WhiteBoardNotify>; notify: WhiteBoardNotify };

const uids = ["7", "8", "123456755012345678"];
const pages = [1, 2];

/** Random numbers from a seed, so that a failure can be repeated. */
function randomFrom(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % below;
  };
}

/** One member's board, and his acts that the service does not know yet. */
class Member {
  readonly acts: BoardActs;
  pageId = 0;
  turned = 0;
  readonly waiting: { paint: Paint; wish: "do" | "undo" }[] = [];

  constructor(readonly uid: string) {
    this.acts = new BoardActs(uid);
  }

  turnTo(pageId: number, sequence: number): void {
    if (sequence >= this.turned) Object.assign(this, { pageId, turned: sequence });
  }

  act(content: Content, pageId: number, timeStamp: number): void {
    this.wish({ uid: this.uid, pageId, paintId: this.acts.nextPaintId(), timeStamp, content }, "do");
  }

  wish(paint: Paint, wish: "do" | "undo"): void {
    this.acts.wish(paint, wish);
    this.waiting.push({ paint, wish });
  }

  get seen() {
    return pages.map((page) => this.acts.drawings(page).map(({ uid, paintId }) => `${uid}/${paintId}`));
  }
}

test.each(Array.from({ length: 40 }, (_, seed) => seed + 1))(
  "boards that have received the same notifies are equal, seed %i",
  (seed) => {
    const random = randomFrom(seed);
    const pick = <Item>(items: readonly Item[]) => items[random(items.length)];
    const members = uids.map((uid) => new Member(uid));
    const told: Told[] = [];

    function tell<Notify extends WhiteBoardNotify>(
      schema: GenMessage<Notify>,
      fields: MessageInitShape<GenMessage<Notify>>,
    ) {
      const notify = create(schema, { ...fields, sequence: BigInt(told.length + 1) } as never);
      told.push({ schema, notify } as unknown as Told);
    }

    /** The service takes a member's oldest act, sometimes twice because its answer was lost. */
    function deliver({ uid, waiting }: Member): void {
      const next = waiting.shift();
      if (!next) return;
      const { paintId, timeStamp, content, ...paint } = next.paint;
      const name = { uid, pageId: BigInt(paint.pageId), paintId: BigInt(paintId) };
      for (let times = random(6) ? 1 : 2; times > 0; times -= 1) {
        if (next.wish === "undo") tell(pushed.WhiteBoardUndoPaintNotifySchema, name);
        else
          tell(pushed.WhiteBoardPaintNotifySchema, {
            ...name,
            timeStamp: BigInt(timeStamp),
            paintStream: writePaintStream(content),
          });
      }
    }

    /** Delivers any of the notifies, live or from the service's history. */
    function hear(member: Member, { schema, notify }: Told): void {
      if (random(2)) applyNotify(member, notify);
      else {
        const notifyData = toBinary(schema, notify);
        applyKept(member, create(NotifySchema, { sequence: notify.sequence, notifyName: schema.name, notifyData }));
      }
    }

    for (let step = 0; step < 120; step += 1) {
      const member = pick(members) as Member;
      const pageId = pick(pages) as number;
      const own = member.acts
        .drawings(pageId)
        .filter((paint) => member.acts.isHeard(paint) && paint.uid === member.uid);
      const doing = random(10);
      // Some members draw in the same millisecond.
      if (doing < 4) member.act({ svg: `${step}`, matrix: [] }, pageId, 1000 + random(40));
      else if (doing === 4 && own.length > 0) member.act({ removes: pick(own) as Paint }, pageId, 1000);
      else if (doing === 5 && member.acts.undoList(pageId).length > 0)
        member.wish(member.acts.undoList(pageId).at(-1) as Paint, "undo");
      else if (doing === 6 && step % 5 === 0)
        tell(pushed.WhiteBoardClearPaintNotifySchema, { uid: member.uid, pageId: BigInt(pageId) });
      else if (doing === 7) tell(pushed.WhiteBoardGoPageNotifySchema, { uid: member.uid, pageId: BigInt(pageId) });
      else deliver(member);
      const heard = pick(told);
      if (heard) hear(pick(members) as Member, heard);
    }
    for (const member of members) while (member.waiting.length > 0) deliver(member);
    for (const member of members) {
      const order = told.map((one) => ({ one, place: random(1_000_000) })).sort((a, b) => a.place - b.place);
      for (const { one } of order) hear(member, one);
    }

    const late = new Member("9");
    for (const one of told) hear(late, one);
    expect(late.seen.flat().length + told.length).toBeGreaterThan(20);
    for (const member of members) {
      expect(member.seen).toEqual(late.seen);
      expect(member.pageId).toBe(late.pageId);
      // After a reload, a member can undo the same acts as before.
      const reloaded = new Member(member.uid);
      for (const one of told) hear(reloaded, one);
      for (const page of pages)
        expect(member.acts.undoList(page).map(({ paintId }) => paintId)).toEqual(
          reloaded.acts.undoList(page).map(({ paintId }) => paintId),
        );
      expect(reloaded.acts.nextPaintId()).toBeLessThanOrEqual(member.acts.nextPaintId());
    }
  },
);
