import { observer } from "mobx-react-lite";
import { Children, type ReactNode, useLayoutEffect, useRef } from "react";
import type { TabController } from "./TabController";
import styles from "./TabPages.module.css";

interface TabPagesProps {
  controller: TabController;
  /** The words of the tabs, if a bar of tabs leads here. */
  tabs?: readonly string[];
  /** One for each tab. All stay alive. */
  children: ReactNode;
  className?: string | undefined;
}

/** Pages side by side. The user swipes them, or a tab bar or buttons turn them. */
export const TabPages = observer(function TabPages({ controller, tabs, children, className = "" }: TabPagesProps) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const row = box.current;
    if (!row) return;
    const stop = controller.moveWith((index) => row.scrollTo({ left: index * row.clientWidth }));
    // Called first when the row is laid out, and then whenever the app turns.
    const resizes = new ResizeObserver(() =>
      row.scrollTo({ left: controller.index * row.clientWidth, behavior: "instant" }),
    );
    resizes.observe(row);
    return () => {
      stop();
      resizes.disconnect();
    };
  }, [controller]);
  return (
    <div
      ref={box}
      className={`${styles.pages} ${className}`}
      onScroll={({ currentTarget: row }) => controller.follow(row.scrollLeft / row.clientWidth)}
      onPointerDown={() => controller.release()}
    >
      {Children.map(children, (page, index) => (
        <div
          {...(tabs && { role: "tabpanel", "aria-label": tabs[index] })}
          className={styles.page}
          inert={index !== controller.index}
          aria-hidden={index !== controller.index}
        >
          {page}
        </div>
      ))}
    </div>
  );
});
