/** The tables of the first version. They stay as they are: installations have them already. */
const firstTables = `
CREATE TABLE IF NOT EXISTS counters (name TEXT PRIMARY KEY, last INTEGER NOT NULL) STRICT;

CREATE TABLE IF NOT EXISTS accounts (
  uid TEXT PRIMARY KEY,
  uac INTEGER NOT NULL,
  mobile TEXT NOT NULL,
  email TEXT NOT NULL,
  password TEXT NOT NULL,
  nick TEXT NOT NULL,
  images TEXT NOT NULL,
  comId TEXT NOT NULL,
  permissionFlag INTEGER NOT NULL
) STRICT;
CREATE UNIQUE INDEX IF NOT EXISTS accounts_mobile ON accounts (uac, mobile) WHERE mobile <> '';
CREATE UNIQUE INDEX IF NOT EXISTS accounts_email ON accounts (email) WHERE email <> '';
CREATE TABLE IF NOT EXISTS socialAccounts (social TEXT PRIMARY KEY, uid TEXT NOT NULL) STRICT;

CREATE TABLE IF NOT EXISTS signIns (secret TEXT PRIMARY KEY, uid TEXT NOT NULL, device TEXT NOT NULL, revoked INTEGER NOT NULL) STRICT;
CREATE INDEX IF NOT EXISTS signIns_uid ON signIns (uid);

CREATE TABLE IF NOT EXISTS guests (uid TEXT PRIMARY KEY, device TEXT NOT NULL) STRICT;
CREATE TABLE IF NOT EXISTS guestTokens (token TEXT PRIMARY KEY, uid TEXT NOT NULL, expires INTEGER NOT NULL) STRICT;
CREATE TABLE IF NOT EXISTS barredDevices (device TEXT PRIMARY KEY, unblocktime INTEGER NOT NULL) STRICT;

CREATE TABLE IF NOT EXISTS companies (comId TEXT PRIMARY KEY, name TEXT NOT NULL, image TEXT NOT NULL, version INTEGER NOT NULL) STRICT;
CREATE TABLE IF NOT EXISTS departments (
  comId TEXT NOT NULL, departmentId TEXT NOT NULL, name TEXT NOT NULL, father TEXT NOT NULL,
  PRIMARY KEY (comId, departmentId)
) STRICT;
CREATE TABLE IF NOT EXISTS companyMembers (
  memberId TEXT PRIMARY KEY, comId TEXT NOT NULL, uid TEXT NOT NULL,
  name TEXT NOT NULL, mobile TEXT NOT NULL, email TEXT NOT NULL, image TEXT NOT NULL
) STRICT;
CREATE INDEX IF NOT EXISTS companyMembers_company ON companyMembers (comId, uid);
CREATE TABLE IF NOT EXISTS memberships (
  comId TEXT NOT NULL, departmentId TEXT NOT NULL, memberId TEXT NOT NULL,
  PRIMARY KEY (comId, departmentId, memberId)
) STRICT;

CREATE TABLE IF NOT EXISTS templates (uid TEXT PRIMARY KEY, info BLOB NOT NULL) STRICT;

CREATE TABLE IF NOT EXISTS meetings (
  number TEXT PRIMARY KEY,
  organiser TEXT NOT NULL,
  title TEXT NOT NULL,
  begin TEXT NOT NULL,
  duration INTEGER NOT NULL,
  timeZone TEXT NOT NULL,
  cycle INTEGER NOT NULL,
  live INTEGER NOT NULL,
  status INTEGER NOT NULL,
  instant INTEGER NOT NULL,
  template BLOB NOT NULL,
  host TEXT NOT NULL,
  locked INTEGER NOT NULL,
  word INTEGER NOT NULL,
  sharer TEXT NOT NULL
) STRICT;
CREATE INDEX IF NOT EXISTS meetings_organiser ON meetings (organiser);
CREATE TABLE IF NOT EXISTS removals (meeting TEXT NOT NULL, uid TEXT NOT NULL, device TEXT NOT NULL, PRIMARY KEY (meeting, uid)) STRICT;
CREATE TABLE IF NOT EXISTS invitations (meeting TEXT NOT NULL, memberId TEXT NOT NULL, uid TEXT NOT NULL, PRIMARY KEY (meeting, memberId, uid)) STRICT;
CREATE INDEX IF NOT EXISTS invitations_uid ON invitations (uid);
CREATE TABLE IF NOT EXISTS attendance (
  id INTEGER PRIMARY KEY, meeting TEXT NOT NULL, uid TEXT NOT NULL, joined INTEGER NOT NULL, left INTEGER
) STRICT;
CREATE INDEX IF NOT EXISTS attendance_stays ON attendance (meeting, uid);

CREATE TABLE IF NOT EXISTS seeds (kind TEXT NOT NULL, key TEXT NOT NULL, PRIMARY KEY (kind, key)) STRICT;

CREATE TABLE IF NOT EXISTS uploads (bucket TEXT NOT NULL, name TEXT NOT NULL, uid TEXT NOT NULL, type TEXT NOT NULL, PRIMARY KEY (bucket, name)) STRICT;
CREATE TABLE IF NOT EXISTS feedback (id INTEGER PRIMARY KEY, received INTEGER NOT NULL, report TEXT NOT NULL, archive TEXT NOT NULL) STRICT;
`;

/**
 * All stored data. Ids are decimal texts, as in the messages; "0" and "" stand for none. Times of meetings are
 * wall-clock texts at +08:00, other times count milliseconds.
 *
 * Each step leads from one version of the database to the next. An installation runs it once, so a step on main never
 * changes: each change is a new step.
 */
export const steps = [
  firstTables,
  "CREATE TABLE shareRights (meeting TEXT NOT NULL, uid TEXT NOT NULL, rights INTEGER NOT NULL, PRIMARY KEY (meeting, uid)) STRICT",
  "CREATE TABLE orders (uid TEXT NOT NULL, key TEXT NOT NULL, meeting TEXT NOT NULL, PRIMARY KEY (uid, key)) STRICT",
  "CREATE INDEX guests_device ON guests (device)",
  // Companies were numbered in the order in which they were seeded.
  "ALTER TABLE seeds ADD COLUMN id TEXT NOT NULL DEFAULT ''; UPDATE seeds SET id = 1000 + (SELECT count(*) FROM seeds s WHERE s.kind = 'company' AND s.rowid <= seeds.rowid) WHERE kind = 'company'",
  // Address books had numbers as their companies wrote them, or without a calling code.
  "UPDATE companyMembers SET mobile = '00' || a.uac || a.mobile FROM accounts a WHERE a.uid = companyMembers.uid AND a.mobile <> ''; UPDATE companyMembers SET email = lower(trim(email)), mobile = replace(replace(replace(replace(replace(replace(mobile, '+', '00'), ' ', ''), '-', ''), '.', ''), '(', ''), ')', ''); UPDATE companyMembers SET mobile = '0086' || mobile WHERE mobile <> '' AND mobile NOT LIKE '00%'",
  // The phone is written as address books have it.
  "ALTER TABLE accounts ADD COLUMN phone TEXT AS (CASE mobile WHEN '' THEN NULL ELSE '00' || uac || mobile END); CREATE UNIQUE INDEX accounts_phone ON accounts (phone); CREATE INDEX companyMembers_uid ON companyMembers (uid); CREATE INDEX companyMembers_mobile ON companyMembers (mobile) WHERE uid = '0'; CREATE INDEX companyMembers_email ON companyMembers (email) WHERE uid = '0'",
  "ALTER TABLE accounts ADD COLUMN isNew INTEGER NOT NULL DEFAULT 0",
  "ALTER TABLE meetings RENAME COLUMN word TO rights",
  "CREATE INDEX attendance_open ON attendance (meeting, uid) WHERE left IS NULL",
  "CREATE TABLE uninvited (meeting TEXT NOT NULL, uid TEXT NOT NULL, PRIMARY KEY (meeting, uid)) STRICT",
  "ALTER TABLE companyMembers ADD COLUMN formerly TEXT NOT NULL DEFAULT ''",
  "ALTER TABLE meetings ADD COLUMN timeZoneId TEXT NOT NULL DEFAULT ''",
  "ALTER TABLE uninvited ADD COLUMN memberId TEXT NOT NULL DEFAULT ''",
  "ALTER TABLE companyMembers DROP COLUMN formerly",
  "CREATE INDEX guestTokens_uid ON guestTokens (uid); DROP INDEX guests_device",
  // Argentines write their mobile numbers with a 9 after +54, or without it. This is the phone in the other form.
  "ALTER TABLE accounts ADD COLUMN otherPhone TEXT AS (CASE WHEN uac = 54 AND length(mobile) = 10 THEN '00549' || mobile WHEN uac = 54 AND length(mobile) = 11 AND mobile LIKE '9%' THEN '0054' || substr(mobile, 2) END); CREATE INDEX accounts_otherPhone ON accounts (otherPhone)",
  // New steps go to the end, each on one line, so that Git can merge those of several branches.
];
