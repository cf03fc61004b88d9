import { observer } from "mobx-react-lite";
import {
  Component,
  createContext,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
  useRef,
} from "react";
import { isComposing } from "../../platform/isComposing";
import { throwLater } from "../../platform/throwLater";
import type { PageStack, PushedPage } from "./PageStack";
import styles from "./PageStackView.module.css";

const PlaceContext = createContext<PushedPage | undefined>(undefined);

/** The page or dialog that contains the calling view. */
export function usePushedPage(): PushedPage {
  const pushed = useContext(PlaceContext);
  if (!pushed) throw new Error("This view stands on no page");
  return pushed;
}

/**
 * The id of a page's heading, which screen readers read out when the page opens. It describes the page, but does not
 * name it: a page and its only field often have the same words, and scripts find fields by their names.
 */
export const headingId = ({ id }: PushedPage) => `heading-${id}`;

/** Draws a stack. Covered pages stay mounted but hidden and inert, so they are unchanged when the user goes back. */
export const PageStackView = observer(function PageStackView({ stack }: { stack: PageStack }) {
  return (
    <div
      className={styles.stack}
      // A touch that resting pages ignore ends here. It leaves the focus where it is.
      onPointerDown={(event) => event.target === event.currentTarget && event.preventDefault()}
    >
      {stack.drawn.map((pushed) => (
        <Place key={pushed.id} pushed={pushed} />
      ))}
    </div>
  );
});

const Place = observer(function Place({ pushed }: { pushed: PushedPage }) {
  const { page, stack, isOpen } = pushed;
  const box = useRef<HTMLElement>(null);
  const isTop = stack.top === pushed;
  const isUsable = stack.isUsable(pushed);
  const isMain = !page.overlay && !page.holdsPages;
  const isAside = !page.overlay && pushed.isBeside;
  const closeByEscape = ({ key, nativeEvent }: KeyboardEvent) => {
    if (key === "Escape" && !isComposing(nativeEvent)) void stack.back();
  };
  useFocus(box, isTop);
  return (
    <section
      ref={box}
      className={page.overlay ? styles.place : `${styles.place} ${styles.page}`}
      data-still={page.exitTime === 0 || pushed.replaces || undefined}
      data-side={pushed.isBeside ? "column" : stack.isSplit ? "rest" : undefined}
      data-resting={(stack.resting && pushed.id <= stack.resting.id) || undefined}
      data-state={stack.isCovered(pushed) ? "covered" : isOpen ? "open" : "leaving"}
      role={isAside ? "complementary" : isMain ? "main" : undefined}
      aria-describedby={isMain ? headingId(pushed) : undefined}
      inert={!isUsable}
      aria-hidden={!isUsable}
      tabIndex={-1}
      onClickCapture={() => stack.tap(pushed)}
      onKeyDown={isAside ? closeByEscape : undefined}
    >
      <PlaceContext value={pushed}>
        <DropOnError pushed={pushed}>
          <Drawing pushed={pushed} />
        </DropOnError>
      </PlaceContext>
    </section>
  );
});

const Drawing = observer(({ pushed }: { pushed: PushedPage }) => pushed.page.draw());

/** Moves the focus into the page that is now on top, or back to where it was when the next page opened. */
function useFocus(box: RefObject<HTMLElement | null>, isTop: boolean): void {
  const left = useRef<Element>(null);
  useLayoutEffect(() => {
    const page = box.current;
    if (!page) return;
    const focused = document.activeElement;
    if (!isTop) left.current = focused === document.body ? null : focused;
    else if (!page.contains(focused)) {
      if (left.current instanceof HTMLElement) left.current.focus({ preventScroll: true });
      // That control may be gone or hidden by now.
      if (document.activeElement !== left.current) page.focus({ preventScroll: true });
    }
  }, [box, isTop]);
}

/** Removes what throws while rendering, and the page with it if another one is below, so that the rest stays. */
export class DropOnError extends Component<{ pushed: PushedPage; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown): void {
    throwLater(error);
    const { pushed } = this.props;
    if (pushed !== pushed.stack.pages[0]) pushed.remove();
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children;
  }
}
