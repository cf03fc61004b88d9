import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { SonariRenderView } from "../../../bridges/sonari/SonariRenderView";
import { MediaCell } from "../MediaCell";
import { seatVideos } from "../seatVideos";
import styles from "./KVRoomPageViewWidget.module.css";
import { LivingModeUtil } from "./LivingModeUtil";
import type { MediaViewModel } from "./MediaViewModel";

interface PageProps {
  viewModel: MediaViewModel;
  page: number;
}

/** One page of the grid: the others' videos, and over each member what is to be known of him. */
export const KVMediaWidget = observer(function KVMediaWidget({ viewModel, page }: PageProps) {
  const { height } = LivingModeUtil.wholePage();
  const { members } = viewModel.dataModel;
  const isSeen = () => viewModel.isSeen(page);
  return (
    <section className={styles.page} style={{ top: page * height, height }}>
      <Videos viewModel={viewModel} page={page} />
      {viewModel.cellsOf(page).map(({ uid, kind, place }) => {
        const usr = members.getUser(uid);
        if (!usr || !place || kind === "none") return null;
        return <MediaCell key={uid} usr={usr} kind={kind} place={place} isSeen={isSeen} />;
      })}
    </section>
  );
});

function Videos({ viewModel, page }: PageProps) {
  const stop = useRef(() => {});
  return (
    <SonariRenderView
      className={styles.videos}
      onCreated={(viewId) => {
        stop.current = seatVideos({ viewId, viewIndex: page }, () => viewModel.seatsOf(page));
      }}
      onDisposed={() => stop.current()}
    />
  );
}
