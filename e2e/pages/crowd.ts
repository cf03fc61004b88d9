/** The connections of many members with the media server, each as small as it can be. They share one camera. */
const peers = new Map<string, RTCPeerConnection>();
let devices: Promise<MediaStream> | undefined;

async function describe(peer: RTCPeerConnection): Promise<string> {
  await peer.setLocalDescription();
  return peer.localDescription?.sdp ?? "";
}

const crowd = {
  async offer(name: string): Promise<string> {
    devices ??= navigator.mediaDevices.getUserMedia({ audio: true, video: { width: 640, height: 360, frameRate: 10 } });
    const peer = new RTCPeerConnection();
    peers.set(name, peer);
    for (const kind of ["audio", "video"]) {
      const [track] = (await devices).getTracks().filter((one) => one.kind === kind);
      peer.addTransceiver(track ?? kind, { direction: "sendonly" });
    }
    return describe(peer);
  },

  async accept(name: string, sdp: string): Promise<void> {
    await peers.get(name)?.setRemoteDescription({ type: "answer", sdp });
  },

  async answer(name: string, sdp: string): Promise<string> {
    const peer = peers.get(name) ?? new RTCPeerConnection();
    peers.set(name, peer);
    await peer.setRemoteDescription({ type: "offer", sdp });
    return describe(peer);
  },

  /** How many frames have come to each. */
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
