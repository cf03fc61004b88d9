import { describe } from "vitest";
import { isJanusInstalled } from "../../service/media/server/JanusProcess";

/** Runs tests once for each way that sound and video can take. Without Janus the second part is skipped. */
export function onEachWay(tests: (hasMediaServer: boolean) => void): void {
  describe("from browser to browser", () => tests(false));
  onMediaServer(() => tests(true));
}

export function onMediaServer(tests: () => void): void {
  describe.skipIf(!isJanusInstalled())("through the media server", tests);
}
