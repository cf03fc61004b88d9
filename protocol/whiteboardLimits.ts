/** The service refuses anything beyond these. */
export const whiteboardLimits = {
  /** The member who starts a session adds the pages 1 to this one, in turn. After the last one, the others can join. */
  lastPage: 5,
  /** In bytes. */
  largestPaint: 64 * 1024,
};
