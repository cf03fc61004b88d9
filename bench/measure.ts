/** Prints a figure and its baseline. Absolute times differ between machines, their ratio hardly does. */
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
  /** The highest acceptable ratio. */
  aim?: number;
}

/** Milliseconds per frame at 60 frames per second. */
export const frame = 1000 / 60;

/** The median. */
export function middle(figures: readonly number[]): number {
  return [...figures].sort((a, b) => a - b)[Math.floor(figures.length / 2)] as number;
}

/** The median of several rounds, in milliseconds per call. The first round is a warm-up and does not count. */
export async function timeOf(calls: number, call: () => unknown, rounds = 7): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round <= rounds; round += 1) {
    const start = performance.now();
    for (let made = 0; made < calls; made += 1) await call();
    if (round > 0) times.push((performance.now() - start) / calls);
  }
  return middle(times);
}
