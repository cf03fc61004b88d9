import type { CommonDataModel } from "../core/state/CommonDataModel";
import type { Device } from "../core/state/Device";

/** The state of the user's microphone or camera. "barred": he may not use it, but can ask the host for it. */
export type OwnDeviceStanding = "on" | "off" | "barred" | "asking";

export function ownDeviceStanding(
  { hasJoinedMedia, self, userHardwareState }: CommonDataModel,
  device: Device,
): OwnDeviceStanding {
  // Nothing is sent until the media room is joined, whatever the devices are set to.
  if (self.may(device) || self.isHost) return userHardwareState.isOff(device) || !hasJoinedMedia ? "off" : "on";
  return self.asksFor(device) ? "asking" : "barred";
}
