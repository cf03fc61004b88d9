import { autorun, compareStructural } from "mobx";
import { VideoRenderMode } from "../../bridges/sonari/choices";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import type { VideoSize } from "../../bridges/sonari/SonariEventHandler";
import { unawaited } from "../../core/log/KVLogger";
import type { Place } from "./Place";

/**
 * A cell in one of the engine's views, and the member whose video it shows. Without a place it is hidden but keeps the
 * video.
 */
export interface Seat {
  uid: string;
  index: number;
  place: Place | undefined;
  renderMode: VideoRenderMode;
}

const tag = "KVSonariRenderLogic";
const nowhere = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Keeps the cells of a view as `seats` returns them, and sends only changes to the engine. Returns a function that
 * stops it; the cells are removed with their view.
 */
export function seatVideos(view: { viewId: number; viewIndex: number }, seats: () => readonly Seat[]): () => void {
  let before: readonly Seat[] = [];
  let placesBefore: unknown;
  return autorun(() => {
    const now = seats();
    const videoPositions = now.map(({ index, place = nowhere }) => ({ ...place, index }));
    if (!compareStructural(videoPositions, placesBefore)) {
      unawaited(PortixSonari.setMultiVideoViewLayout({ videoPositions, ...view }), tag);
    }
    for (const { uid, index, renderMode } of now) {
      const old = before.find((seat) => seat.uid === uid);
      if (old?.index !== index) {
        const { viewId } = view;
        unawaited(PortixSonari.setRemoteVideoCanvas({ uid, viewId, renderMode, seatIndex: index }), tag);
      } else if (old.renderMode !== renderMode) {
        unawaited(PortixSonari.setRemoteCanvasScaleMode({ uid, mode: renderMode }), tag);
      }
    }
    before = now;
    placesBefore = videoPositions;
  });
}

/**
 * A video fills the cell if both are upright or both are wide; otherwise it is shown whole. Unknown sizes count as
 * wide.
 */
export function renderModeOf(size: VideoSize | undefined, isVertical: boolean): VideoRenderMode {
  const isUpright = size !== undefined && size.height > size.width;
  return isUpright === isVertical ? VideoRenderMode.CLIP_TO_BOUNDS : VideoRenderMode.ASPECT_FIT;
}
