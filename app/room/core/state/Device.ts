import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";

export type Device = "microphone" | "camera";

/**
 * The bit of each device wherever `MemberStatusFlag` is used: rights, requests, and which devices start with the
 * meeting.
 */
export const deviceBits = {
  microphone: MemberStatusFlag.MFAudio,
  camera: MemberStatusFlag.MFVideo,
} as const satisfies Record<Device, MemberStatusFlag>;
