import { autorun } from "mobx";
import { observer } from "mobx-react-lite";
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from "react";
import styles from "./KVTabBar.module.css";
import type { TabController } from "./TabController";

interface KVTabBarProps {
  controller: TabController;
  /** The words of each tab, or a view with them. */
  tabs: readonly ReactNode[];
  /** Tabs as wide as their words, packed at the start; otherwise they share the width. */
  isScrollable?: boolean;
  /** Between the tabs of a scrollable bar, on each side of the gap. */
  tabSpacing?: number;
  /** A short line under the chosen tab. */
  hasIndicator?: boolean;
  /** Called after the change to that tab has begun, also for the current tab. */
  onTap?: (index: number) => void;
  /** Styles may set `--size`, `--chosenSize`, `--color` and `--chosenColor`. */
  className?: string;
}

/** Tabs whose text grows and shrinks as the pages below move. */
export const KVTabBar = observer(function KVTabBar(props: KVTabBarProps) {
  const { controller, tabs, isScrollable = false, tabSpacing = 0, hasIndicator = true, onTap, className = "" } = props;
  const strip = useRef<HTMLDivElement>(null);

  // Moving the pages causes no render: it only changes a few styles.
  useLayoutEffect(() => {
    const { current: bar } = strip;
    if (!bar) return;
    const move = () => moveWith(controller, bar);
    const resizes = new ResizeObserver(move);
    resizes.observe(bar);
    const stop = autorun(move);
    return () => {
      stop();
      resizes.disconnect();
    };
  });

  const choose = (index: number) => {
    controller.animateTo(index);
    onTap?.(index);
  };
  const chooseByKey = ({ key, currentTarget }: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[key];
    const next = controller.index + (step ?? 0);
    if (!step || next < 0 || next >= tabs.length) return;
    choose(next);
    currentTarget.querySelectorAll("button")[next]?.focus();
  };
  return (
    <div
      ref={strip}
      role="tablist"
      className={`${isScrollable ? styles.scrollable : styles.fixed} ${className}`}
      style={{ gap: isScrollable ? tabSpacing * 2 : 0 }}
      onKeyDown={chooseByKey}
    >
      {tabs.map((words, index) => (
        <button
          // A tab stays the same when its words change.
          // biome-ignore lint/suspicious/noArrayIndexKey: tabs never change their places.
          key={index}
          type="button"
          role="tab"
          aria-selected={index === controller.index}
          tabIndex={index === controller.index ? 0 : -1}
          className={styles.tab}
          onClick={() => choose(index)}
        >
          {words}
        </button>
      ))}
      {hasIndicator && <i className={styles.indicator} />}
    </div>
  );
});

function moveWith(controller: TabController, strip: HTMLElement): void {
  const tabs = [...strip.querySelectorAll("button")];
  for (const [index, tab] of tabs.entries()) tab.style.setProperty("--share", `${controller.shareOf(index)}`);

  const last = tabs.length - 1;
  const position = Math.min(last, Math.max(0, controller.position));
  const left = tabs[Math.floor(position)];
  const right = tabs[Math.ceil(position)];
  if (!left || !right) return;
  const centre = centreOf(left) + (centreOf(right) - centreOf(left)) * (position % 1);
  strip.style.setProperty("--centre", `${centre}px`);
  strip.scrollLeft = centre - strip.clientWidth / 2;
}

function centreOf(tab: HTMLElement): number {
  return tab.offsetLeft + tab.offsetWidth / 2;
}
