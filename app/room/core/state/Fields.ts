type Same<A, B> = (<T>() => T extends A ? 1 : 2) extends <T>() => T extends B ? 1 : 2 ? true : false;

/** The fields of a store that can be set: no methods, no getters and nothing that is `readonly`. */
export type Fields<Store> = {
  [Name in keyof Store as Store[Name] extends (...args: never) => unknown
    ? never
    : Same<Pick<Store, Name>, Readonly<Pick<Store, Name>>> extends true
      ? never
      : Name]: Store[Name];
};
