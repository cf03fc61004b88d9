import { MeetingService } from "../../protocol/catalogue";
import { forAnyone } from "../calls/define";

/** The texts for invitations, in the caller's language. */
export const presetDoc = forAnyone(MeetingService.vmtgMtgmgrGetPresetDoc, ({ hdr }, { service }) => ({
  PresetDoc: JSON.stringify(service.settings.invitationTexts[hdr?.lcid === "zh_CN" ? "zh" : "en"]),
}));
