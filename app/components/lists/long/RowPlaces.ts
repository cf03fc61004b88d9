/** The assumed height of a row in pixels, until one has been drawn. */
const firstGuess = 50;

/**
 * Knows the position of each row in a long list. A row that was drawn counts with its measured height, any other with
 * the average height of the first drawn rows.
 */
export class RowPlaces {
  keys: readonly string[] = [];
  /** The range of drawn rows, without `end` itself. */
  start = 0;
  end = 0;
  private indexes = new Map<string, number>();
  private heights = new Map<string, number>();
  private guess = 0;
  private tops = new Float64Array(1);

  get height(): number {
    return this.topOf(this.keys.length);
  }

  topOf(index: number): number {
    return this.tops[index] ?? 0;
  }

  indexOf(key: string): number | undefined {
    return this.indexes.get(key);
  }

  /** The row at this distance from the top, or the nearest one. */
  rowAt(height: number): number {
    let low = 0;
    let high = this.keys.length - 1;
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if (this.topOf(middle) <= height) low = middle;
      else high = middle - 1;
    }
    return low;
  }

  /** Replaces the rows. The drawn ones have moved down by `shift` rows. */
  take(keys: readonly string[], shift: number): void {
    this.keys = keys;
    this.indexes = new Map(keys.map((key, index) => [key, index]));
    const within = (index: number) => Math.min(keys.length, Math.max(0, index + shift));
    this.start = within(this.start);
    this.end = within(this.end);
    this.reckon();
  }

  /** Stores the measured heights of drawn rows, starting with row `first`. */
  measure(first: number, heights: readonly number[]): void {
    if (heights.length === 0) return;
    this.guess ||= Math.round(heights.reduce((sum, height) => sum + height, 0) / heights.length);
    let changed = false;
    for (const [place, height] of heights.entries()) {
      const key = this.keys[first + place];
      if (key === undefined || this.heights.get(key) === height) continue;
      this.heights.set(key, height);
      changed = true;
    }
    if (changed) this.reckon();
  }

  /** Forgets the measured heights. Needed when the list gets another width, since texts then break into other lines. */
  forget(): void {
    this.heights.clear();
    this.guess = 0;
  }

  covers(from: number, to: number): boolean {
    return (
      (this.start === 0 || this.topOf(this.start) <= from) &&
      (this.end === this.keys.length || this.topOf(this.end) >= to)
    );
  }

  drawBetween(from: number, to: number): void {
    this.start = this.rowAt(from);
    this.end = Math.min(this.keys.length, this.rowAt(to) + 1);
  }

  private reckon(): void {
    const { keys, heights } = this;
    const guess = this.guess || firstGuess;
    const tops = new Float64Array(keys.length + 1);
    let top = 0;
    for (const [index, key] of keys.entries()) {
      top += heights.get(key) ?? guess;
      tops[index + 1] = top;
    }
    this.tops = tops;
  }
}
