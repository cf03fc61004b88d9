import { PageStack } from "./PageStack";

/** The stack of the whole app. Pages open here by default. */
export const GlobalStatic = { context: new PageStack() };
