import { afterEach, expect, test, vi } from "vitest";
import { noTracks, testSurroundings } from "../testSurroundings";
import { UpLink } from "./UpLink";

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ["Firefox/140.0", true, 1],
  ["Firefox/140.0", false, 2],
  ["Chrome/140.0.0.0 Safari/537.36", true, 2],
])("%s, with a server that mixes up layers (%j), sends %d sizes", (userAgent, mixesLayers, sizes) => {
  const sent: number[] = [];
  class Peer {
    addTransceiver(kind: string, { sendEncodings = [] }: RTCRtpTransceiverInit) {
      if (kind === "video") sent.push(sendEncodings.length);
    }
    getTransceivers = () => [];
    async setLocalDescription() {}
    close() {}
  }
  vi.stubGlobal("RTCPeerConnection", Peer);
  vi.stubGlobal("navigator", { userAgent });
  const link = new UpLink("5", noTracks, testSurroundings({ mixesLayers: () => mixesLayers }));
  link.begin();
  link.close();
  expect(sent).toEqual([sizes]);
});
