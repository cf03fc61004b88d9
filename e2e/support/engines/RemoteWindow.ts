/** One window of a browser that Playwright cannot control, with what WebDriver offers in every browser. */
export interface RemoteWindow {
  /** The folder of its downloads. */
  readonly downloads: string;
  /** Resolves when the page is loaded. */
  go(address: string): Promise<void>;
  /** The value, or the one that a promise resolves to, is passed as JSON. */
  evaluate<Value>(expression: string): Promise<Value>;
  /** Performs WebDriver's actions of a pointer or a keyboard. */
  act(actions: readonly object[]): Promise<void>;
  close(): Promise<void>;
}

export const phoneSize = { width: 390, height: 844 };
