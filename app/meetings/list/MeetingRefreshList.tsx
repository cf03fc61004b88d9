import { observer } from "mobx-react-lite";
import type { ReactNode, Ref } from "react";
import { VXRefreshList } from "../../components/lists/refresh/VXRefreshList";
import { mayAct } from "../../core/ClickUtil";
import type { MeetingList } from "../MeetingList";

/** A list with fewer entries has no second page. */
const worthLoading = 100;

interface MeetingRefreshListProps {
  list: MeetingList;
  /** The number of entries on the tab. */
  entries: number;
  /** Reloads from the first page. Returns whether that succeeded. */
  refresh: (options: { fromStart: boolean }) => Promise<boolean>;
  onScroll: (offset: number) => void;
  scroller?: Ref<HTMLElement>;
  className?: string | undefined;
  children: ReactNode;
}

/** A list of meetings with pull to refresh, which loads more at its end. */
export const MeetingRefreshList = observer(function MeetingRefreshList(props: MeetingRefreshListProps) {
  const { list, entries, refresh, children, ...look } = props;
  const isOnline = () => mayAct({ offline: "Sign_bad_network" });
  return (
    <VXRefreshList
      {...look}
      controller={list.ends}
      enableControlFinishRefresh
      onRefresh={async () => {
        list.ends.finishRefresh({ success: isOnline() && (await refresh({ fromStart: true })) });
      }}
      onLoad={
        entries < worthLoading
          ? undefined
          : () => (isOnline() ? list.loadMore() : list.ends.finishLoad({ success: false }))
      }
    >
      {children}
    </VXRefreshList>
  );
});
