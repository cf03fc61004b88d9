/** The longest texts that users can type, in UTF-16 units. */
export const textLimits = {
  /** Without the blanks around it. */
  chatText: 500,
  /** The service also accepts longer names: the app suggests some, such as "Maximilian's meeting room". */
  meetingName: 20,
  meetingPassword: 6,
};
