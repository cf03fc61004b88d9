import { makeAutoObservable } from "mobx";
import { KVInputAlert } from "../../components/readyDialogs/KVInputAlert";
import { KVToast } from "../../core/KVToast";
import type { PageStack, PushedPage } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { toFrame } from "../../platform/frame/frame";
import { Screen } from "../../platform/frame/Screen";
import { contextOf } from "../board/KVPainter";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import type { Drawing } from "../board/Paint";
import { type TextBox, TextPainter } from "../board/TextPainter";
import { boardWidth, keepHeight, type Point, WBUtil } from "../board/WBUtil";
import { hasRoomForText, writingOf } from "../board/writings";
import type { BoardSession } from "../session/BoardSession";

/** In pixels. On a wider drawing area, texts get larger so that they stay readable on phones, which are narrower. */
const widestOfPhones = 800;

/** Where the box of a new text starts, relative to the tap. In pixels. */
const offset: Point = { x: -30, y: -10 };

interface Begun {
  readonly pageId: number;
  /** In board units, like `size`: the board is smaller while the frame is upright for typing. */
  readonly at: Point;
  readonly size: number;
  readonly color: string;
}

/** The text that the user is writing. He sees it at once, the other members when it is finished. */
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

  /** The text as the user sees it on the board. */
  get box(): TextBox | undefined {
    return this.draft && this.measuring.boxOf(this.draft, WBUtil.area, true);
  }

  /** How far the board moves up to keep the text above the input bar. In pixels. */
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

  /** Must run within the tap itself: some phones open their keyboard only then. */
  open({ clientX, clientY }: { clientX: number; clientY: number }): void {
    if (this.begun) return;
    const { settings, session } = this;
    if (!hasRoomForText(session.drawings, session.acts.ownUid)) {
      KVToast.show(getLocale("Server_BeyondMaxPaintLimit"));
      return;
    }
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

  /** Called when the page turns, or when the user may no longer draw. */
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
