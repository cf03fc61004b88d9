/** Where the user started to join. */
export type JoinMeetingSource =
  | "fromAgendaJoin"
  | "fromAnony"
  | "fromJoinMeeting"
  | "fromLink"
  | "fromList"
  | "fromListJoin"
  | "fromQuickStart"
  | "fromRecord";
