/*
 * Shows the invite widget alone, with a fixed share source.
 */
import { KVInviteWidget } from "../../../app/components/share/KVInviteWidget";

export const Invite = () => <KVInviteWidget shareSource={4} />;
