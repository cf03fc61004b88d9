import { KVInviteWidget } from "../../../app/components/share/KVInviteWidget";
import { KVToast } from "../../../app/core/KVToast";

export const Invite = () => <KVInviteWidget shareSource={4} onShare={(app) => KVToast.show(app)} />;
