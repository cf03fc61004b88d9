import type { Seed } from "../seed";

/** The number of the one colleague with an account. */
export const ownMobile = "13800000001";

/** A company with 200 departments on three levels. Every 50th colleague is in two of them, and the first has an account. */
export function largeCompany(size: number): Seed {
  // Eight at the top, each with four below it, and each of those with five more.
  const departments = Array.from({ length: 200 }, (_, at) => {
    const parent = at < 8 ? undefined : at < 40 ? at % 8 : 8 + (at % 32);
    return { key: String(at), name: `Department ${at + 1}`, ...(parent !== undefined && { parent: String(parent) }) };
  });
  const members = Array.from({ length: size }, (_, at) => ({
    name: `Colleague ${at + 1}`,
    ...(at === 0 ? { account: "own" } : { mobile: String(13_900_000_000 + at) }),
    departments: [at % 200, ...(at % 50 === 0 ? [(at + 7) % 200] : [])].map(String),
  }));
  return {
    accounts: [{ key: "own", mobile: ownMobile }],
    companies: [{ key: "large", name: "Large Ltd", departments, members }],
  };
}
