import type { CommonDataModel } from "../core/state/CommonDataModel";
import type { Device } from "../core/state/Device";

/** The state of the user's microphone or camera. "barred": he may not use it, but can ask the host for it. */
export type OwnDeviceStanding = "on" | "off" | "barred" | "asking";

export function ownDeviceStanding({ self, userHardwareState }: CommonDataModel, device: Device): OwnDeviceStanding {
  if (self.may(device) || self.isHost) return userHardwareState.isOff(device) ? "off" : "on";
  return self.asksFor(device) ? "asking" : "barred";
}
