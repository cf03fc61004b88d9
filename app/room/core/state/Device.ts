import { MemberStatusFlag } from "../../../../protocol/generated/global_pb";

export type Device = "microphone" | "camera";

/** The bit of a device in every word of `MemberStatusFlag`: rights, requests, and what starts with the meeting. */
export const deviceBits = {
  microphone: MemberStatusFlag.MFAudio,
  camera: MemberStatusFlag.MFVideo,
} as const satisfies Record<Device, MemberStatusFlag>;
