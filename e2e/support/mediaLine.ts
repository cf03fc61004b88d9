import { createSocket, type Socket } from "node:dgram";
import { isIPv6 } from "node:net";
import type { Page } from "playwright-core";

/** In milliseconds. A packet that has to wait longer is dropped. */
const longestQueue = 500;

interface MediaLine {
  /** The bandwidth to the page. 0 blocks both directions. */
  kbitPerSecond: number;
  /** How long each packet takes in either direction, in milliseconds. */
  delay: number;
  /** Acts like a change of network: blocks everything until the page has found new paths. */
  change(): void;
  /** Acts like a restarted router: the page's packets come from new ports, and nothing gets back by the former ones. */
  changePorts(): void;
}

/** A proxy between a page's media and all others. Must be installed before the page joins. */
export async function mediaLine(page: Page): Promise<MediaLine> {
  let network = 0;
  let ports = 0;
  const line = {
    kbitPerSecond: 100_000,
    delay: 0,
    change() {
      network += 1;
    },
    changePorts() {
      ports += 1;
    },
  };
  let freeAt = 0;

  /** Returns the proxy's port for this address. */
  const open = async (address: string, port: number): Promise<number> => {
    const own = network;
    const isOpen = () => own === network && line.kbitPerSecond > 0;
    const newSocket = () => createSocket(isIPv6(address) ? "udp6" : "udp4").unref();
    const pageSide = newSocket();
    const farSides = new Map<string, Socket>();
    pageSide.on("message", (packet, from) => {
      if (!isOpen()) return;
      const ownPorts = ports;
      const source = `${from.address} ${from.port} ${ports}`;
      const back = (answer: Buffer) => {
        const now = performance.now();
        const arrival = Math.max(now, freeAt) + (8 * answer.length) / line.kbitPerSecond;
        if (!isOpen() || ownPorts !== ports || arrival > now + longestQueue) return;
        freeAt = arrival;
        setTimeout(() => pageSide.send(answer, from.port, from.address), arrival - now + line.delay);
      };
      const farSide = farSides.get(source) ?? newSocket().on("message", back);
      farSides.set(source, farSide);
      setTimeout(() => farSide.send(packet, port, address), line.delay);
    });
    await new Promise<void>((resolve) => pageSide.bind(0, address, resolve));
    return pageSide.address().port;
  };

  await page.exposeFunction("openLine", open);
  await page.evaluate(() => {
    const { openLine } = window as unknown as { openLine: typeof open };
    // Without the old variants with callbacks.
    type Take<Description> = (this: RTCPeerConnection, description: Description) => Promise<void>;
    const addIceCandidate = RTCPeerConnection.prototype.addIceCandidate as Take<RTCIceCandidateInit>;
    const setRemoteDescription = RTCPeerConnection.prototype.setRemoteDescription as Take<RTCSessionDescriptionInit>;
    /** A candidate has its address and its port in the fifth and sixth place. */
    const lead = async (candidate: string) => {
      const parts = candidate.split(" ");
      parts[5] = String(await openLine(parts[4] ?? "", Number(parts[5])));
      return parts.join(" ");
    };
    RTCPeerConnection.prototype.addIceCandidate = async function (init) {
      if (init?.candidate) await addIceCandidate.call(this, { ...init, candidate: await lead(init.candidate) });
    };
    RTCPeerConnection.prototype.setRemoteDescription = async function ({ type, sdp = "" }) {
      // The media server sends the same candidates for each track.
      const [first] = /^a=candidate.*$/m.exec(sdp) ?? [];
      const led = first && (await lead(first));
      await setRemoteDescription.call(this, { type, sdp: led ? sdp.replaceAll(/^a=candidate.*$/gm, led) : sdp });
    };
    // Others who knew the page's own address would bypass the proxy.
    Object.defineProperty(RTCPeerConnection.prototype, "onicecandidate", { set() {} });
  });
  return line;
}
