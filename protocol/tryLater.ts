/** The result code for too many tries. The user can try again after a minute. */
export const tryLater = 429;
