/** The time zone of all meeting times on the wire and in the database. */
export const meetingsZone = "+08:00";
