import { beforeEach, expect, test } from "vitest";
import { signedIn } from "../../../core/signedIn";
import { connectHost } from "../../../platform/channels/channels";
import { recordingHost } from "../../../platform/channels/recordingHost";
import { frame } from "../../../platform/frame/frame";
import { CommonDataModel } from "../../core/state/CommonDataModel";
import { receiveVideos } from "../receiveVideos";
import { seatVideos } from "../seatVideos";
import { MediaViewModel } from "./MediaViewModel";

const engineDone = {
  setMultiVideoViewLayout: 0,
  setRemoteVideoCanvas: 0,
  setRemoteCanvasScaleMode: 0,
  stopRemoteVideoStream: 0,
};

let host = recordingHost();
let dataModel: CommonDataModel;
let viewModel: MediaViewModel;

/** Adds members with video, in this order. The user himself is "1". */
function seat(...uids: string[]): void {
  for (const uid of uids) {
    const user = uid === "1" ? dataModel.self : dataModel.members.add(uid);
    user.change({ authority: 2, joinTime: uid });
  }
}

/** The calls to the engine since the last time, in short. Mode 1 shows the whole video, mode 2 fills the cell. */
async function asked(): Promise<string[]> {
  await host.settle();
  const calls = host.calls.splice(0).filter(({ channel }) => channel === "portixsonari");
  return calls.map(({ method, args }) => {
    const { uid, seatIndex, renderMode, mode, stopped, viewId, videoPositions } = args as Record<string, never>;
    if (method === "setRemoteVideoCanvas") return `${uid} in ${viewId}/${seatIndex} mode ${renderMode}`;
    if (method === "setRemoteCanvasScaleMode") return `${uid} mode ${mode}`;
    if (method === "stopRemoteVideoStream") return `${uid} ${stopped ? "pauses" : "plays"}`;
    const cells = (videoPositions as unknown as { width: number; height: number }[]).map(
      ({ width, height }) => `${width}x${height}`,
    );
    return `view ${viewId}: ${cells.join(" ")}`;
  });
}

/** Shows a page in the view with the same number. */
const showPage = (page: number) => seatVideos({ viewId: page, viewIndex: page }, () => viewModel.seatsOf(page));

beforeEach(() => {
  host = recordingHost({ portixsonari: engineDone, portixlogger: { info: null } });
  connectHost(host);
  signedIn.change({ uid: "1" });
  frame.change({ width: 375, height: 812, upright: true });
  dataModel = new CommonDataModel({ meetingId: "1", roomId: "1" });
  dataModel.self.change({ authority: 0 });
  viewModel = new MediaViewModel(dataModel);
});

test.each([
  ["alone", ["1"], [["1 whole"]]],
  ["with one other", ["1", "2"], [["1 corner", "2 whole"]]],
  ["who is not one of the two members with video", ["2", "3"], [["2 quarter", "3 quarter"]]],
  [
    "with four others",
    ["1", "2", "3", "4", "5"],
    [["1 quarter", "2 quarter", "3 quarter", "4 quarter"], ["5 quarter"]],
  ],
])("cells of a user %s", (_, uids, pages) => {
  seat(...uids);
  expect(viewModel.pages.map((_, page) => viewModel.cellsOf(page).map(({ uid, kind }) => `${uid} ${kind}`))).toEqual(
    pages,
  );
});

test("full screen only changes places, and ends when the user turns the page", async () => {
  seat("1", "2", "3", "4", "5");
  const stops = [showPage(0), viewModel.followMembers()];
  expect(await asked()).toEqual([
    "view 0: 183x402 183x402 183x402",
    "2 in 0/1 mode 1",
    "3 in 0/2 mode 1",
    "4 in 0/3 mode 1",
  ]);

  dataModel.video.setFullScreenId("3");
  expect(await asked()).toEqual(["view 0: 0x0 375x812 0x0"]);
  dataModel.video.setFullScreenId("5");
  expect(viewModel.page).toBe(1);
  viewModel.scrolledTo(1);
  expect(dataModel.video.fullScreenId).toBe("5");
  viewModel.scrolledTo(0.4);
  viewModel.scrolledTo(0);
  expect(dataModel.video.fullScreenId).toBeUndefined();
  expect(await asked()).toEqual(["view 0: 183x402 183x402 183x402"]);
  for (const stop of stops) stop();
});

test("rotating the screen fits the videos again", async () => {
  seat("2", "3", "4");
  dataModel.members.setUserVideoSize("2", { width: 360, height: 640 });
  const stop = showPage(0);
  expect(await asked()).toContain("2 in 0/0 mode 2");
  frame.change({ width: 812, height: 375, upright: false });
  expect(await asked()).toEqual(["view 0: 402x183 402x183 402x183", "2 mode 1", "3 mode 2", "4 mode 2"]);
  stop();
});

test("only visible videos are received, even when members change places", async () => {
  seat("2", "3", "4", "5", "6", "7");
  const stop = receiveVideos(
    () => viewModel.videos,
    () => false,
  );
  expect(await asked()).toEqual(["2 plays", "3 plays", "4 plays", "5 plays", "6 pauses", "7 pauses"]);
  viewModel.scrolledTo(0.5);
  expect(await asked()).toEqual(["6 plays", "7 plays"]);
  // During the turn, two members on different pages swap places.
  dataModel.members.getUser("5")?.change({ joinTime: "6" });
  dataModel.members.getUser("6")?.change({ joinTime: "5" });
  expect(await asked()).toEqual([]);
  viewModel.scrolledTo(1);
  expect(await asked()).toEqual(["2 pauses", "3 pauses", "4 pauses", "6 pauses"]);
  stop();
  expect(await asked()).toEqual(["5 pauses", "7 pauses"]);
});
