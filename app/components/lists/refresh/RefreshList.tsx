import { observer } from "mobx-react-lite";
import {
  type CSSProperties,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { Screen } from "../../../platform/frame/Screen";
import { ScrollerContext } from "../long/ScrollerContext";
import { followPulls } from "./followPulls";
import { type ListEnd, RefreshController } from "./RefreshController";
import styles from "./RefreshList.module.css";

export interface RefreshListProps {
  /** For whoever ends loads, or refreshes, himself. */
  controller?: RefreshController;
  /** For whoever changes how far the list is scrolled. */
  scroller?: Ref<HTMLElement>;
  /** Hears how far the list is scrolled. */
  onScroll?: ((offset: number) => void) | undefined;
  /** Runs when the list is pulled down. The refresh ends when its promise does. */
  onRefresh?: () => unknown;
  /** Gets what comes after the end of the list. Without it the list offers no loading. */
  onLoad?: (() => unknown) | undefined;
  /** A refresh ends when the caller says so through the controller. */
  enableControlFinishRefresh?: boolean;
  children: ReactNode;
  className?: string | undefined;
}

interface EndLook {
  /** Height that an end keeps while its action runs, and the pull from which a release starts it. */
  extent: number;
  triggerDistance: number;
}

interface RefreshListLook {
  header: EndLook;
  footer: EndLook;
  drawHeader: (header: ListEnd) => ReactNode;
  /** `retry` is there while the last load has failed. */
  drawFooter: (footer: ListEnd, retry?: () => void) => ReactNode;
  /** Loads as soon as the end of the list comes near, and until the caller ends the load. */
  loadsByItself: boolean;
  /** Milliseconds for which an end shows how its action went. */
  showOutcome: number;
}

/** A list that fingers, wheels and keys pull at its ends to refresh it and to load more. */
export const RefreshList = observer(function RefreshList(props: RefreshListProps & { look: RefreshListLook }) {
  const { look, onRefresh, onLoad, enableControlFinishRefresh = false, onScroll, children, className = "" } = props;
  const [own] = useState(() => new RefreshController());
  const { header, footer } = props.controller ?? own;
  const [list, setList] = useState<HTMLElement | null>(null);
  useImperativeHandle(props.scroller, () => list as HTMLElement, [list]);

  const notch = Screen.isBangsPhone() ? Screen.topMargin : 0;
  const { loadsByItself, showOutcome } = look;
  const refresh = () => {
    if (onRefresh && !header.isBusy) header.start(onRefresh, { callerEnds: enableControlFinishRefresh, showOutcome });
  };
  const load = () => {
    if (onLoad && !footer.isBusy && !footer.noMore) footer.start(onLoad, { callerEnds: loadsByItself, showOutcome });
  };
  const loadNearEnd = () => {
    // After a failure only the user's own wish loads again: every step would ask the servers else.
    if (!list || !loadsByItself || !footer.success) return;
    // A screen ahead, so that whoever scrolls at leisure never waits.
    if (list.scrollTop + 2 * list.clientHeight > list.scrollHeight) load();
  };
  const onPull = (distance: number) => {
    const end = distance > 0 ? header : footer;
    const canLoad = onLoad && !footer.noMore && (!loadsByItself || !footer.success);
    if (end.isBusy || !(distance > 0 ? onRefresh : canLoad)) return;
    end.pull(Math.abs(distance), distance > 0 ? look.header.triggerDistance + notch : look.footer.triggerDistance);
    list?.style.setProperty("--pulled", `${distance}px`);
  };
  const onRelease = () => {
    list?.style.removeProperty("--pulled");
    if (header.state === "armed") refresh();
    if (footer.state === "armed") load();
    header.pull(0, 1);
    footer.pull(0, 1);
  };

  const onKey = (way: "up" | "down") => (way === "up" ? refresh() : load());

  const latest = useRef({ onPull, onRelease, onKey, loadNearEnd });
  latest.current = { onPull, onRelease, onKey, loadNearEnd };
  useLayoutEffect(() => {
    if (!list) return;
    return followPulls(list, {
      onPull: (distance) => latest.current.onPull(distance),
      onRelease: () => latest.current.onRelease(),
      onKey: (way) => latest.current.onKey(way),
    });
  }, [list]);
  // What came may be too short to fill the list.
  const goesOn = list !== null && footer.state === "idle" && footer.success && !footer.noMore;
  useEffect(() => {
    if (goesOn) latest.current.loadNearEnd();
  }, [goesOn]);

  const busy = header.isBusy ? styles.refreshing : footer.isBusy && !loadsByItself ? styles.loading : "";
  const sizes = { "--header": `${look.header.extent + notch}px`, "--footer": `${look.footer.extent}px` };
  return (
    <div
      ref={setList}
      className={`${styles.list} ${busy} ${className}`}
      style={sizes as CSSProperties}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: whoever has no pointer scrolls it by keys
      tabIndex={0}
      onScroll={() => {
        loadNearEnd();
        if (list) onScroll?.(list.scrollTop);
      }}
    >
      <div className={styles.content}>
        {onRefresh && (
          <div className={styles.header} style={{ paddingTop: notch }}>
            {look.drawHeader(header)}
          </div>
        )}
        <ScrollerContext value={list}>{children}</ScrollerContext>
        {onLoad && (loadsByItself || footer.state !== "idle") && (
          <div className={loadsByItself ? styles.footer : styles.hiddenFooter}>
            {look.drawFooter(footer, footer.success || footer.isBusy ? undefined : load)}
          </div>
        )}
      </div>
    </div>
  );
});
