import { createContext } from "react";

/** The element that scrolls a view. */
export const ScrollerContext = createContext<HTMLElement | null>(null);
