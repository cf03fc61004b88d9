import { observer } from "mobx-react-lite";
import type { ReactNode, Ref } from "react";
import { VXRefreshList } from "../../components/lists/refresh/VXRefreshList";
import { mayAct } from "../../core/ClickUtil";
import type { MeetingList } from "../MeetingList";

/** Entries from which on a list may have more than its first page. */
const worthLoading = 100;

interface MeetingRefreshListProps {
  list: MeetingList;
  /** How many entries the tab counts. */
  entries: number;
  /** Begins again with the first page. Answers whether that came. */
  refresh: (options: { fromStart: boolean }) => Promise<boolean>;
  onScroll: (offset: number) => void;
  scroller?: Ref<HTMLElement>;
  className?: string | undefined;
  children: ReactNode;
}

/** Holds a list of meetings that can be pulled to begin anew, and loads more where it is long. */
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
