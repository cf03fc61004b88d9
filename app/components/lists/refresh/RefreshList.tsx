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
  /** For callers that end loads or refreshes themselves. */
  controller?: RefreshController;
  /** For callers that scroll the list. */
  scroller?: Ref<HTMLElement>;
  /** Gets the scroll offset. */
  onScroll?: ((offset: number) => void) | undefined;
  /** Runs when the list is pulled down. The refresh ends when its promise does. */
  onRefresh?: () => unknown;
  /** Loads more rows at the end. Without it, the list does not offer that. */
  onLoad?: (() => unknown) | undefined;
  /** A refresh ends when the caller says so through the controller. */
  enableControlFinishRefresh?: boolean;
  children: ReactNode;
  className?: string | undefined;
}

interface EndLook {
  /** Height of an end while its action runs, and the length of the pull that starts the action. */
  extent: number;
  triggerDistance: number;
}

interface RefreshListLook {
  header: EndLook;
  footer: EndLook;
  drawHeader: (header: ListEnd) => ReactNode;
  /** `retry` is given if the last load has failed. */
  drawFooter: (footer: ListEnd, retry?: () => void) => ReactNode;
  /** Loads as soon as the end of the list is near. The caller ends each load. */
  loadsByItself: boolean;
  /** Milliseconds for which an end shows how its action went. */
  showOutcome: number;
}

/** A list that refreshes or loads more when the user pulls its ends by finger, mouse wheel or keys. */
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
    // After a failure, only the user retries. Otherwise every scroll event would send a request.
    if (!list || !loadsByItself || !footer.success) return;
    // Loads one screen ahead, so that users who scroll slowly never wait.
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
  // The loaded rows may be too few to fill the list.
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
      // biome-ignore lint/a11y/noNoninteractiveTabindex: users without a pointer scroll it by keys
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
