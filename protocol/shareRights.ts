/** All of a member's rights, in bits of `MemberStatusFlag`, except microphone and camera. */
export const shareRights = 252;
