import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { SonariRenderView } from "../../bridges/sonari/SonariRenderView";
import { MediaCell } from "./MediaCell";
import { seatVideos } from "./seatVideos";
import type { VideoPages } from "./VideoPages";
import styles from "./VideoPagesView.module.css";

interface PageProps {
  videoPages: VideoPages;
  page: number;
}

/** One page of members: the others' videos, with each member's name and state over them. */
export const KVMediaWidget = observer(function KVMediaWidget({ videoPages, page }: PageProps) {
  const { members } = videoPages.dataModel;
  const { axis, step } = videoPages;
  const { width, height } = videoPages.sizeOf(page);
  const isSeen = () => videoPages.isSeen(page);
  return (
    <section className={styles.page} style={{ width, height, [axis === "x" ? "left" : "top"]: page * step }}>
      <Videos videoPages={videoPages} page={page} />
      {videoPages.cellsOf(page).map(({ uid, kind, place }) => {
        const usr = members.getUser(uid);
        if (!usr || !place || kind === "none") return null;
        return <MediaCell key={uid} usr={usr} kind={kind} place={place} isSeen={isSeen} />;
      })}
    </section>
  );
});

function Videos({ videoPages, page }: PageProps) {
  const stop = useRef(() => {});
  return (
    <SonariRenderView
      className={styles.videos}
      onCreated={(viewId) => {
        stop.current = seatVideos({ viewId, viewIndex: page }, () => videoPages.seatsOf(page));
      }}
      onDisposed={() => stop.current()}
    />
  );
}
