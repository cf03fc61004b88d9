/** The minimum that a page needs to send and show video: the baseline for the media engine. */
type Message = { index: number; sdp?: RTCSessionDescriptionInit; candidate?: RTCIceCandidateInit };

const peers: RTCPeerConnection[] = [];
let devices: MediaStream | undefined;
let encoding: RTCRtpEncodingParameters = {};
let lastStep: Promise<void> = Promise.resolve();

const bare = {
  peers,
  frames: 0,

  async openDevices(wanted: MediaStreamConstraints, limits: RTCRtpEncodingParameters = {}): Promise<void> {
    devices = await navigator.mediaDevices.getUserMedia(wanted);
    encoding = limits;
  },

  /** Offers the other page a connection. */
  async offer(index: number): Promise<void> {
    await describe(index, connect(index));
  },

  /** Handles a message from the other page. */
  receive({ index, sdp, candidate }: Message): void {
    lastStep = lastStep.then(async () => {
      const peer = peers[index] ?? connect(index);
      if (candidate) await peer.addIceCandidate(candidate);
      if (!sdp) return;
      await peer.setRemoteDescription(sdp);
      if (sdp.type === "offer") await describe(index, peer);
    });
  },
};

function connect(index: number): RTCPeerConnection {
  const peer = new RTCPeerConnection();
  peers[index] = peer;
  peer.onicecandidate = ({ candidate }) => candidate && window.tellOther({ index, candidate: candidate.toJSON() });
  peer.ontrack = ({ track }) => {
    const element = document.createElement(track.kind === "video" ? "video" : "audio");
    Object.assign(element, { autoplay: true, muted: track.kind === "video", srcObject: new MediaStream([track]) });
    Object.assign(element.style, { width: "200px", height: "150px" });
    document.body.append(element);
    if (element instanceof HTMLVideoElement) element.requestVideoFrameCallback(() => (bare.frames += 1));
  };
  return peer;
}

async function describe(index: number, peer: RTCPeerConnection): Promise<void> {
  for (const track of devices?.getTracks() ?? []) {
    const sender = peer.addTrack(track);
    const parameters = sender.getParameters();
    if (track.kind === "video") await sender.setParameters({ ...parameters, encodings: [encoding] });
  }
  await peer.setLocalDescription();
  window.tellOther({ index, sdp: peer.localDescription?.toJSON() as RTCSessionDescriptionInit });
}

export {};

declare global {
  interface Window {
    bare: typeof bare;
    /** Provided by the test. */
    tellOther(message: Message): void;
  }
}

window.bare = bare;
