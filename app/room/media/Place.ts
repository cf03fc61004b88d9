/** The position and size of a member's cell in a view, in whole pixels. */
export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** "corner" is the user's own video over another member's, "strip" a cell at the lower edge. */
export type PlaceKind = "quarter" | "whole" | "corner" | "strip";
