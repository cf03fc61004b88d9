/** The media server's connections to many members, each as small as possible. */
const peers = new Map<string, RTCPeerConnection>();

const crowd = {
  async answer(name: string, sdp: string): Promise<string> {
    const peer = peers.get(name) ?? new RTCPeerConnection();
    peers.set(name, peer);
    await peer.setRemoteDescription({ type: "offer", sdp });
    await peer.setLocalDescription();
    return peer.localDescription?.sdp ?? "";
  },

  /** The number of frames that each member has received. */
  async frames(): Promise<number[]> {
    const reports = await Promise.all([...peers.values()].map((peer) => peer.getStats()));
    return reports.map((report) =>
      [...report.values()].reduce(
        (sum, { kind, framesReceived = 0 }) => sum + (kind === "video" ? framesReceived : 0),
        0,
      ),
    );
  },
};

export {};

declare global {
  interface Window {
    crowd: typeof crowd;
  }
}

window.crowd = crowd;
