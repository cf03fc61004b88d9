/** Prints how a figure compares with its baseline. Absolute times differ from machine to machine, their ratio hardly. */
export function report(name: string, { ours, baseline, unit, aim }: Comparison): void {
  const ratio = ours / baseline;
  const figures = `${ours.toPrecision(3)} ${unit} against ${baseline.toPrecision(3)} ${unit}`;
  const verdict = aim === undefined ? "" : `, aim ${aim}${ratio > aim ? ": MISSED" : ""}`;
  console.info(`${name}: ${ratio.toFixed(2)} times the baseline (${figures}${verdict})`);
}

interface Comparison {
  ours: number;
  baseline: number;
  unit: string;
  /** The highest ratio wanted. */
  aim?: number;
}

/** The middle of several rounds, in milliseconds for each call. A first round warms up and does not count. */
export async function timeOf(calls: number, call: () => unknown, rounds = 7): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round <= rounds; round += 1) {
    const start = performance.now();
    for (let made = 0; made < calls; made += 1) await call();
    if (round > 0) times.push((performance.now() - start) / calls);
  }
  return times.sort((a, b) => a - b)[Math.floor(rounds / 2)] as number;
}
