import { PageStack } from "./PageStack";

/** The stack of the whole app. What says nothing else opens here. */
export const GlobalStatic = { context: new PageStack() };
