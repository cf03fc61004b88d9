const quietest = -55;
const loudest = -10;

/** Converts the mean energy of the samples to the app's volume: 0 for silence, 100 for a loud voice. */
export function volumeOf(energy: number): number {
  const decibels = 10 * Math.log10(energy);
  const share = (decibels - quietest) / (loudest - quietest);
  return Math.round(100 * Math.min(1, Math.max(0, share)));
}

/** The energy as browsers calculate it for received sound: from the highest sample of each 10 ms. */
export function energyOf(samples: Float32Array, sampleRate: number): number {
  const length = sampleRate / 100;
  const blocks = Math.floor(samples.length / length);
  let energy = 0;
  for (let block = 0; block < blocks; block += 1) {
    let highest = 0;
    for (const sample of samples.subarray(block * length, (block + 1) * length))
      highest = Math.max(highest, Math.abs(sample));
    energy += highest * highest;
  }
  return energy / blocks;
}
