/** The result code for whoever has tried something too often. In a minute he may try again. */
export const tryLater = 429;
