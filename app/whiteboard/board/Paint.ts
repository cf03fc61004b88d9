/** The content of a paint: a drawing, or the removal of an earlier one. */
export type Content = Stroke | Writing | Removal;

/** A line, a rectangle or any drawing of another client, as an SVG document in board units. */
export interface Stroke {
  readonly svg: string;
  readonly matrix: readonly number[];
}

/** A text as HTML. The matrix holds its position. */
export interface Writing {
  readonly text: string;
  readonly matrix: readonly number[];
}

/** Names the drawing to remove: by its paint id, or by its time stamp if no drawing has that id. */
export interface Removal {
  readonly removes: {
    readonly uid: string;
    readonly pageId: number;
    readonly paintId: number;
    readonly timeStamp: number;
  };
}

/** One act on the board, identified by uid, page and paint id together. */
export interface Paint<What = Content> {
  readonly uid: string;
  readonly pageId: number;
  readonly paintId: number;
  /** Milliseconds, by the author's clock. */
  readonly timeStamp: number;
  readonly content: What;
}

export type PaintName = Pick<Paint, "uid" | "pageId" | "paintId">;
export type Drawing = Paint<Stroke | Writing>;

export const isRemoval = (content: Content): content is Removal => "removes" in content;
export const isWriting = (content: Content): content is Writing => "text" in content;
