import { GlobalStatic } from "./GlobalStatic";
import type { Page, PushedPage } from "./PageStack";

/** Walks the stack of the whole app. Where a page stands on another stack, that one is given as the context. */
export const KVRouter = {
  push: (page: Page, context = GlobalStatic.context): PushedPage => context.push(page),
  pop: () => GlobalStatic.context.pop(),
  popUntil: (name: string) => GlobalStatic.context.popUntil(name),
  popToRoot: () => GlobalStatic.context.popToRoot(),
};
