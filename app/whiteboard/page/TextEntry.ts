import { makeAutoObservable } from "mobx";
import { KVInputAlert } from "../../components/readyDialogs/KVInputAlert";
import type { PageStack, PushedPage } from "../../core/navigation/PageStack";
import { toFrame } from "../../platform/frame/frame";
import { Screen } from "../../platform/frame/Screen";
import { contextOf } from "../board/KVPainter";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import type { Drawing } from "../board/Paint";
import { type TextBox, TextPainter } from "../board/TextPainter";
import { boardWidth, keepHeight, type Point, WBUtil } from "../board/WBUtil";
import { writingOf } from "../board/writings";
import type { BoardSession } from "../session/BoardSession";

/** In pixels. On a wider drawing area texts are written larger, so that phones can show them: none has a wider one. */
const widestOfPhones = 800;

/** Where the box of a new text begins, seen from the tap. In pixels. */
const offset: Point = { x: -30, y: -10 };

interface Begun {
  readonly pageId: number;
  /** Place and size are in board units: a phone that stands up for its keyboard has a smaller board. */
  readonly at: Point;
  readonly size: number;
  readonly color: string;
}

/** The text that the user is writing. It stands on his board from the first letter on, and on the others' when it is done. */
export class TextEntry {
  text = "";
  private begun: Begun | undefined;
  private readonly measuring = new TextPainter(contextOf(document.createElement("canvas")));
  private input: PushedPage | undefined;
  private giveHeightBack = () => {};

  constructor(
    private readonly session: BoardSession,
    private readonly settings: KVWBSettingModel,
    private readonly stack: PageStack,
  ) {
    makeAutoObservable(this, {}, { name: "TextEntry", deep: false });
  }

  /** The text as it stands on the user's board. */
  get box(): TextBox | undefined {
    return this.draft && this.measuring.boxOf(this.draft, WBUtil.area, true);
  }

  /** How far the board has to move up, so that the text stands above the bar in which it is written. In pixels. */
  get lift(): number {
    if (!this.box) return 0;
    const { y, height } = this.box;
    const bar = Screen.height - Screen.bottomMargin - KVInputAlert.barHeight;
    return Math.max(0, WBUtil.paintTopMargin + y + height - bar);
  }

  private get draft(): Drawing | undefined {
    const { begun, text, session } = this;
    if (!begun) return undefined;
    const { pageId, at, ...look } = begun;
    return { uid: session.acts.ownUid, pageId, paintId: 0, timeStamp: 0, content: writingOf(text, at, look) };
  }

  /** Some phones open their keyboard only within the tap itself. */
  open({ clientX, clientY }: { clientX: number; clientY: number }): void {
    if (this.begun) return;
    const { settings, session } = this;
    const { area, paintLeftMargin, paintTopMargin } = WBUtil;
    const tapped = toFrame(clientX, clientY);
    const corner = {
      x: Math.round(tapped.x - paintLeftMargin + offset.x),
      y: Math.round(tapped.y - paintTopMargin + offset.y),
    };
    this.text = "";
    this.begun = {
      pageId: session.pageId,
      at: WBUtil.toBoard(corner, area),
      size: (settings.fontSize * boardWidth) / Math.min(area.width, widestOfPhones),
      color: settings.fontColor,
    };
    settings.change({ isToolbarOpen: false });
    this.giveHeightBack = keepHeight();
    this.input = KVInputAlert.showInputDialog(
      { inputCallback: (text) => this.write(text), onClear: () => this.write(""), onFinished: () => this.finish() },
      this.stack,
    );
  }

  write(text: string): void {
    this.text = text;
  }

  /** For when the page turns, or the right is gone. */
  close(how: "keep" | "drop"): void {
    if (how === "drop") this.text = "";
    this.input?.remove();
  }

  private finish(): void {
    const { draft, text } = this;
    this.giveHeightBack();
    this.begun = undefined;
    if (draft && text.trim()) this.session.add(draft.content, draft.pageId);
  }
}
