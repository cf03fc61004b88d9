import { createSocket, type Socket } from "node:dgram";
import type { Page } from "playwright-core";

/** A packet that has to wait longer is lost. In milliseconds. */
const longestQueue = 500;

interface MediaLine {
  /** What the page can get. 0 cuts it off, both ways. */
  kbitPerSecond: number;
  /** As in another network, nothing comes through any more until the page has looked for new ways. */
  change(): void;
}

/** Stands between a page's sound and pictures and everybody else. Must be there before the page joins. */
export async function mediaLine(page: Page): Promise<MediaLine> {
  let network = 0;
  const line = {
    kbitPerSecond: 100_000,
    change() {
      network += 1;
    },
  };
  let freeAt = 0;

  /** Answers the port that leads there. */
  const open = async (address: string, port: number): Promise<number> => {
    const own = network;
    const isOpen = () => own === network && line.kbitPerSecond > 0;
    const pageSide = createSocket("udp4").unref();
    const farSides = new Map<string, Socket>();
    pageSide.on("message", (packet, from) => {
      if (!isOpen()) return;
      const source = `${from.address} ${from.port}`;
      const back = (answer: Buffer) => {
        const now = performance.now();
        const arrival = Math.max(now, freeAt) + (8 * answer.length) / line.kbitPerSecond;
        if (!isOpen() || arrival > now + longestQueue) return;
        freeAt = arrival;
        setTimeout(() => pageSide.send(answer, from.port, from.address), arrival - now);
      };
      const farSide = farSides.get(source) ?? createSocket("udp4").unref().on("message", back);
      farSides.set(source, farSide);
      farSide.send(packet, port, address);
    });
    await new Promise<void>((resolve) => pageSide.bind(0, address, resolve));
    return pageSide.address().port;
  };

  await page.exposeFunction("openLine", open);
  await page.evaluate(() => {
    const { openLine } = window as unknown as { openLine: typeof open };
    // Without the callbacks of old.
    type Take<Description> = (this: RTCPeerConnection, description: Description) => Promise<void>;
    const addIceCandidate = RTCPeerConnection.prototype.addIceCandidate as Take<RTCIceCandidateInit>;
    const setRemoteDescription = RTCPeerConnection.prototype.setRemoteDescription as Take<RTCSessionDescriptionInit>;
    /** A candidate names its address and its port as fifth and sixth. */
    const lead = async (candidate: string) => {
      const parts = candidate.split(" ");
      parts[5] = String(await openLine(parts[4] ?? "", Number(parts[5])));
      return parts.join(" ");
    };
    RTCPeerConnection.prototype.addIceCandidate = async function (init) {
      if (init?.candidate) await addIceCandidate.call(this, { ...init, candidate: await lead(init.candidate) });
    };
    RTCPeerConnection.prototype.setRemoteDescription = async function ({ type, sdp = "" }) {
      // The media server names the same candidates for each voice and picture.
      const [first] = /^a=candidate.*$/m.exec(sdp) ?? [];
      const led = first && (await lead(first));
      await setRemoteDescription.call(this, { type, sdp: led ? sdp.replaceAll(/^a=candidate.*$/gm, led) : sdp });
    };
    // Whoever knew the page's own address would send past the line.
    Object.defineProperty(RTCPeerConnection.prototype, "onicecandidate", { set() {} });
  });
  return line;
}
