/** In milliseconds. By then the new connection has delivered its first frame. */
const firstFrameTime = 1_000;

/** Closes a connection that another one has replaced. Its last picture stays visible until the new one is drawn. */
export function closeLater(former: RTCPeerConnection | undefined): void {
  if (former) setTimeout(() => former.close(), firstFrameTime);
}
