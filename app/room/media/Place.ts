/** Where somebody is seen in a view, in whole pixels. */
export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** How somebody is seen there: "corner" is the own picture over the one of another member, "strip" a cell at the lower edge. */
export type PlaceKind = "quarter" | "whole" | "corner" | "strip";
