import { createContext } from "react";

/** What scrolls around a view. */
export const ScrollerContext = createContext<HTMLElement | null>(null);
