/** Where a join began. */
export type JoinMeetingSource =
  | "fromAgendaJoin"
  | "fromAnony"
  | "fromJoinMeeting"
  | "fromLink"
  | "fromList"
  | "fromListJoin"
  | "fromQuickStart"
  | "fromRecord";
