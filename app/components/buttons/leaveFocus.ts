import type { PointerEvent } from "react";

/** For buttons whose tap leaves the focus where it is, so that a field beside them keeps its keyboard. */
export const leaveFocus = { onPointerDown: (event: PointerEvent) => event.preventDefault() };
