import { MeetingService } from "../../protocol/catalogue";
import { forAnyone } from "./define";

export const presetDoc = forAnyone(MeetingService.vmtgMtgmgrGetPresetDoc, () => ({
  PresetDoc: JSON.stringify({ inviteMeeting: {}, inviteDownload: {}, WechatNum: "" }),
}));
