import type { MtgMemberStatus } from "../../../protocol/generated/global_pb";
import { GlobalStatic } from "./GlobalStatic";
import type { JoinMeetingSource } from "./JoinMeetingSource";
import type { Page } from "./PageStack";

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
    showMeetingIdInput: boolean;
    disableMic?: boolean;
    disableCamera?: boolean;
    nick?: string;
    source?: JoinMeetingSource;
  };
  anonymousJoin: { meetingId?: string };
  /** Joins the meeting that a link names. */
  joinByLink: { link: string; isAnonymousJoin: boolean };
  feedback: Record<string, never>;
  contactUs: Record<string, never>;
}

/** What lies behind a door: a page to open, or nothing when the lead has done it all. */
type Leads = { [Name in keyof Doors]?: (facts: Doors[Name]) => Promise<Page | undefined> };

let leads: Leads = {};

/** Says where the doors lead. Those left out are shut. */
export function setDoors(all: Leads): void {
  leads = all;
}

/** Whether the door leads anywhere. What would open a shut one is not drawn. */
export function hasDoor(name: keyof Doors): boolean {
  return leads[name] !== undefined;
}

/** Goes through a door. Rejects when the feature behind it cannot be loaded. */
export async function openDoor<Name extends keyof Doors>(
  name: Name,
  facts: Doors[Name],
  context = GlobalStatic.context,
): Promise<void> {
  const lead: ((facts: Doors[Name]) => Promise<Page | undefined>) | undefined = leads[name];
  if (!lead) throw new Error(`The door "${name}" is shut`);
  const page = await lead(facts);
  if (page) context.push(page);
}
