import type { MeetingSummaryInfo, MtgMemberStatus } from "../../../protocol/generated/global_pb";
import type { MemberInfo } from "../../../protocol/generated/usergroup_pb";
import { once } from "../../platform/parts/once";
import { GlobalStatic } from "./GlobalStatic";
import type { JoinMeetingSource } from "./JoinMeetingSource";
import { loadLate } from "./loadLate";
import type { Page, PageStack } from "./PageStack";

/** What a room needs to open. */
export interface RoomFacts {
  meetingId: string;
  roomId: string;
  channelId: string;
  nick?: string | undefined;
  /** The user's own member record, as the service sent it before the join. */
  selfStatus?: MtgMemberStatus | undefined;
  closeMic?: boolean;
  closeCamera?: boolean;
  source?: JoinMeetingSource | undefined;
  /** A ticket for the media room, requested while the user was still joining. */
  ticket?: Promise<string | undefined>;
}

/** The doors, each with its arguments. A feature uses them to open pages that it must not import. */
export interface Doors {
  meetingRoom: RoomFacts;
  joinMeeting: {
    meetingId?: string;
    /** The meeting's password, if already known. */
    password?: string;
    showMeetingIdInput: boolean;
    disableMic?: boolean;
    disableCamera?: boolean;
    nick?: string;
    source?: JoinMeetingSource;
  };
  anonymousJoin: { meetingId?: string; password?: string };
  /** Joins the meeting that a link names. */
  joinByLink: { link: string; isAnonymousJoin: boolean };
  /** What the user may do with a member of the open room, or with himself. It opens on the room's stack. */
  memberSheet: { uid: string };
  /** These open on the room's stack, too. */
  roomChat: Record<string, never>;
  memberList: Record<string, never>;
  moreMenu: Record<string, never>;
  inviteSheet: { meetingData: MeetingSummaryInfo; meetingUrl: string };
  /** Asks how a meeting was. */
  meetingScore: { meetingId: string };
  /** Schedules a new meeting, or edits the given one. */
  scheduleMeeting: { meetingInfo?: MeetingSummaryInfo };
  /** Chooses colleagues for a meeting from the company's address book, and invites them. */
  addressBookInvite: {
    /** "0" for a meeting that is not scheduled yet: no invitation is sent, and `onClosed` gets the chosen members. */
    meetingId: string;
    /** The members invited so far or, for a meeting that is not scheduled yet, chosen so far. */
    invited: readonly MemberInfo[];
    /** The meeting has started. */
    isOnMeeting: boolean;
    /** The uids of the members in the room, if the caller knows them. */
    present?: readonly string[];
    /** Called once, when the page has closed, with the new value of `invited`. */
    onClosed?: (invited: readonly MemberInfo[]) => void;
  };
  /** Changes the signed-in user's password. */
  modifyPassword: Record<string, never>;
  /** Settings for noise reduction. In a meeting, each change takes effect at once. */
  aiLab: { inMeeting: boolean };
  feedback: Record<string, never>;
  contactUs: Record<string, never>;
  developerLab: Record<string, never>;
}

/**
 * Loads the feature behind a door. The loaded function returns a page to open on the caller's stack, or does everything
 * itself and returns none.
 */
type Lead<Facts> = () => Promise<(facts: Facts, context: PageStack) => Page | undefined>;
export type Leads = { [Name in keyof Doors]?: Lead<Doors[Name]> };

let leads: Leads = {};

/** Sets where the doors lead. A loaded feature is cached. */
export function setDoors(all: Leads): void {
  leads = Object.fromEntries(Object.entries<Lead<never>>(all).map(([name, lead]) => [name, once(lead)]));
}

/** Preloads the feature behind a door. Failures are ignored: `openDoor` tries again. */
export async function loadDoor(name: keyof Doors): Promise<void> {
  await leads[name]?.().catch(() => {});
}

/** Opens a door. Returns false if it did not open: the feature could not be loaded, or the user has moved on. */
export async function openDoor<Name extends keyof Doors>(
  name: Name,
  facts: Doors[Name],
  context = GlobalStatic.context,
): Promise<boolean> {
  const lead: Lead<Doors[Name]> | undefined = leads[name];
  if (!lead) throw new Error(`The door "${name}" is shut`);
  const open = await loadLate(lead);
  if (!open) return false;
  const page = open(facts, context);
  if (page) context.push(page);
  return true;
}
