import type { CommonDataModel } from "../core/state/CommonDataModel";
import type { Device } from "../core/state/Device";

/** How things stand with the own microphone or camera. Whoever may not use it can ask the host for it. */
export type OwnDeviceStanding = "on" | "off" | "barred" | "asking";

export function ownDeviceStanding(
  { hasJoinedMedia, self, userHardwareState }: CommonDataModel,
  device: Device,
): OwnDeviceStanding {
  // Until the media room is joined nothing is sent, whatever the devices are set to.
  if (self.may(device) || self.isHost) return userHardwareState.isOff(device) || !hasJoinedMedia ? "off" : "on";
  return self.asksFor(device) ? "asking" : "barred";
}
