/** What one paint holds, as it travels: a drawing, or the removal of an earlier one. */
export type Content = Stroke | Writing | Removal;

/** A pencil's line, a rectangle, or whatever another client draws, as an SVG document in board units. */
export interface Stroke {
  readonly svg: string;
  readonly matrix: readonly number[];
}

/** A text in its markup. The matrix says where it stands. */
export interface Writing {
  readonly text: string;
  readonly matrix: readonly number[];
}

/** Names the drawing that goes: by its paint id, and by its time stamp if no drawing has that id. */
export interface Removal {
  readonly removes: {
    readonly uid: string;
    readonly pageId: number;
    readonly paintId: number;
    readonly timeStamp: number;
  };
}

/** One act on the board. Uid, page and paint id together are its name. */
export interface Paint<What = Content> {
  readonly uid: string;
  readonly pageId: number;
  readonly paintId: number;
  /** Milliseconds, by the clock of whoever drew it. */
  readonly timeStamp: number;
  readonly content: What;
}

export type PaintName = Pick<Paint, "uid" | "pageId" | "paintId">;
export type Drawing = Paint<Stroke | Writing>;

export const isRemoval = (content: Content): content is Removal => "removes" in content;
export const isWriting = (content: Content): content is Writing => "text" in content;
