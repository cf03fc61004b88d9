import { MeetingService } from "../../protocol/catalogue";
import { forAnyone } from "../calls/define";

/** The texts with which people invite each other, in the language of whoever asks. */
export const presetDoc = forAnyone(MeetingService.vmtgMtgmgrGetPresetDoc, ({ hdr }, { service }) => ({
  PresetDoc: JSON.stringify(service.settings.invitationTexts[hdr?.lcid === "zh_CN" ? "zh" : "en"]),
}));
