const quietest = -55;
const loudest = -10;

/** From the mean energy of the samples to what the app shows: 0 for silence, 100 for a loud voice. */
export function volumeOf(energy: number): number {
  const decibels = 10 * Math.log10(energy);
  const share = (decibels - quietest) / (loudest - quietest);
  return Math.round(100 * Math.min(1, Math.max(0, share)));
}
