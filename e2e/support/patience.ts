/** In milliseconds: how long a test waits for one thing. Only a failing test waits this long. Slow machines need it. */
export const patience = 60_000;

/** The same for the test runner. */
export const timeLimits = {
  testTimeout: 5 * patience,
  hookTimeout: 2 * patience,
  expect: { poll: { timeout: patience } },
};
