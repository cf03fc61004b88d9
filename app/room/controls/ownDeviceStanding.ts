import type { camera, microphone } from "../actions/ownDeviceCommands";
import type { CommonDataModel } from "../core/state/CommonDataModel";

/** How things stand with the own microphone or camera. Whoever may not use it can ask the host for it. */
export type OwnDeviceStanding = "on" | "off" | "barred" | "asking";

export function ownDeviceStanding(
  { hasJoinedMedia, self, userHardwareState }: CommonDataModel,
  device: typeof microphone | typeof camera,
): OwnDeviceStanding {
  // Until the media room is joined nothing is sent, whatever the devices are set to.
  if (self[device.right] || self.isHost) return userHardwareState[device.isOff] || !hasJoinedMedia ? "off" : "on";
  return self[device.request] ? "asking" : "barred";
}
