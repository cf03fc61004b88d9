import { observer } from "mobx-react-lite";
import { useState } from "react";
import { getLocale } from "../../../core/texts/KVLocale";
import { useRoomController } from "../../core/RoomProvider";
import { VideoPagesView } from "../VideoPagesView";
import { foldByDrag } from "./foldByDrag";
import { KVPresentationViewModel } from "./KVPresentationViewModel";
import { KVScreenShareScrollGuide } from "./KVScreenShareScrollGuide";
import { KVSingleMediaWidget } from "./KVSingleMediaWidget";
import styles from "./LivingUIPresentation.module.css";
import { useZoom } from "./useZoom";

/** Another member's screen, with the members in a strip at the lower edge. A swipe down hides the strip. */
export const LivingUIPresentation = observer(function LivingUIPresentation() {
  const { dataModel } = useRoomController();
  const [viewModel] = useState(() => new KVPresentationViewModel(dataModel));
  const [drags] = useState(() => foldByDrag((isDown) => viewModel.setFullScreen(isDown)));
  const { isFullScreen, isShowScrollGuide, pageSize } = viewModel;
  return (
    <div className={styles.presentation} data-zoomed={useZoom() || undefined} {...drags}>
      <KVSingleMediaWidget />
      <button
        type="button"
        className={styles.fold}
        aria-pressed={isFullScreen}
        onClick={() => viewModel.setFullScreen(!isFullScreen)}
      >
        {getLocale("Meeting_pan_down_close")}
      </button>
      <div className={styles.strip} data-folded={isFullScreen || undefined} style={pageSize}>
        <VideoPagesView videoPages={viewModel} />
      </div>
      {isShowScrollGuide && (
        <KVScreenShareScrollGuide stripHeight={pageSize.height} onKnowTap={() => viewModel.knowsGuide()} />
      )}
    </div>
  );
});
