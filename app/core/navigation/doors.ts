import type { MeetingSummaryInfo, MtgMemberStatus } from "../../../protocol/generated/global_pb";
import type { MemberInfo } from "../../../protocol/generated/usergroup_pb";
import { once } from "../../platform/parts/once";
import { GlobalStatic } from "./GlobalStatic";
import type { JoinMeetingSource } from "./JoinMeetingSource";
import { loadLate } from "./loadLate";
import type { Page, PageStack } from "./PageStack";

/** What a room opens with. */
export interface RoomFacts {
  meetingId: string;
  roomId: string;
  channelId: string;
  nick?: string | undefined;
  /** The own record, as the service gave it before the join. */
  selfStatus?: MtgMemberStatus | undefined;
  closeMic?: boolean;
  closeCamera?: boolean;
  source?: JoinMeetingSource | undefined;
}

/** The ways into features that stand beside or above the one that goes there, each with what it takes along. */
export interface Doors {
  meetingRoom: RoomFacts;
  joinMeeting: {
    meetingId?: string;
    /** Of the meeting, where it is known already. */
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
  roomChat: { receiver?: string };
  memberList: Record<string, never>;
  moreMenu: Record<string, never>;
  inviteSheet: { meetingData: MeetingSummaryInfo; meetingUrl: string };
  /** Asks how a meeting was. */
  meetingScore: { meetingId: string };
  /** Plans a new meeting, or changes the one that it gets. */
  scheduleMeeting: { meetingInfo?: MeetingSummaryInfo };
  /** Chooses colleagues for a meeting from the company's address book, and invites them. */
  addressBookInvite: {
    /** "0" for a meeting that is not ordered yet: then nothing is sent, and the choice comes back. */
    meetingId: string;
    /** Who is invited already; for a meeting that is not ordered yet, who has been chosen so far. */
    invited: readonly MemberInfo[];
    /** The meeting runs. */
    isOnMeeting: boolean;
    /** The uids of those inside, from a caller who knows them. */
    present?: readonly string[];
    /** Comes once, when the page has gone, with what `invited` is from now on. */
    onClosed?: (invited: readonly MemberInfo[]) => void;
  };
  /** Sets a new password for whoever is signed in. */
  modifyPassword: Record<string, never>;
  /** Takes noise out of the own voice. In a meeting, each change is heard at once. */
  aiLab: { inMeeting: boolean };
  feedback: Record<string, never>;
  contactUs: Record<string, never>;
  developerLab: Record<string, never>;
}

/**
 * Loads what lies behind a door. The feature then gives the page to open on the caller's stack, or does it all itself and
 * gives none.
 */
type Lead<Facts> = () => Promise<(facts: Facts, context: PageStack) => Page | undefined>;
type Leads = { [Name in keyof Doors]?: Lead<Doors[Name]> };

let leads: Leads = {};

/** Says where the doors lead. What has been loaded opens at once from then on. */
export function setDoors(all: Leads): void {
  leads = Object.fromEntries(Object.entries<Lead<never>>(all).map(([name, lead]) => [name, once(lead)]));
}

/** Loads what lies behind a door that will soon be needed. Should that fail, whoever goes through it hears of it. */
export async function loadDoor(name: keyof Doors): Promise<void> {
  await leads[name]?.().catch(() => {});
}

/** Goes through a door. Answers false when the feature behind it could not be loaded, which the user then knows. */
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
