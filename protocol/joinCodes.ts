/** The chat room's own codes for a join that it refuses. */
export const joinCodes = { chatNotOpen: 4002, wrongPassword: 10003, full: 10004, locked: 10005 } as const;
