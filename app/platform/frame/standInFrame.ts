import { autorun } from "mobx";
import { followFingers } from "./followFingers";
import { frame } from "./frame";
import { isLargeScreen, isTouchDevice } from "./fullScreen";
import { measureInFrame } from "./measureInFrame";
import type { Insets } from "./placeFrame";
import { isZoomed } from "./zoom";

const edges = ["top", "right", "bottom", "left"] as const;

/**
 * Keeps the app's root element in the frame, however the window changes. Styles everywhere find the frame's place, size
 * and covered edges in `--frame-x`, `--frame-width`, `--frame-height`, `--frame-top`, `--frame-right`, `--frame-bottom`
 * and `--frame-left`, the width of pages and sheets in `--frame-column`, that of a page beside a meeting in
 * `--frame-side`, and that of the meeting in `--frame-rest`.
 */
export function standInFrame(root: HTMLElement): void {
  const probe = document.createElement("div");
  probe.style.cssText = `position:fixed;visibility:hidden;${edges.map((edge) => `padding-${edge}:env(safe-area-inset-${edge},0px)`).join(";")}`;
  document.body.append(probe);

  const look = () => {
    const size = windowSize();
    const insets = insetsOf(probe);
    // Where a keyboard lies over the page, nothing else covers the lower edge.
    insets.bottom = Math.max(0, insets.bottom - (window.innerHeight - size.pushed - size.height));
    frame.change({ ...size, insets, large: isLargeScreen() });
  };
  look();
  const resize = () => {
    const { height } = frame;
    look();
    if (frame.height < height) showField();
  };
  window.addEventListener("resize", resize);
  window.visualViewport?.addEventListener("resize", resize);
  window.visualViewport?.addEventListener("scroll", look);
  // Some browsers report the new size before the new orientation.
  screen.orientation?.addEventListener("change", look);

  // With this, fixed elements in the root are placed in the frame, not in the window.
  root.style.cssText = "position:fixed;left:0;top:0;overflow:hidden;contain:layout;transform-origin:0 0";
  autorun(() => {
    const { x, y, width, height, turned, isLarge } = frame;
    document.documentElement.toggleAttribute("data-large", isLarge);
    root.style.width = `${width}px`;
    root.style.height = `${height}px`;
    root.style.transform = turned
      ? `translate(${height}px,${y}px) rotate(90deg)`
      : x || y
        ? `translate(${x}px,${y}px)`
        : "";
    for (const side of ["x", "width", "height", "column", "side", "rest", ...edges] as const) {
      document.documentElement.style.setProperty(`--frame-${side}`, `${frame[side]}px`);
    }
  });
  followFingers(root);
  measureInFrame();
}

/** An opening keyboard may hide the field that it opens for. */
function showField(): void {
  const { activeElement: field } = document;
  if (field?.matches("input, textarea")) field.scrollIntoView({ block: "nearest" });
}

function windowSize() {
  const view = window.visualViewport;
  const { innerWidth: width, innerHeight } = window;
  const held = isTouchDevice() ? screen.orientation?.type : undefined;
  const upright = held?.startsWith("portrait") ?? width < innerHeight;
  // Some phones lay the keyboard over the page instead of making the window smaller.
  if (!view || isZoomed()) return { width, height: innerHeight, pushed: 0, upright };
  return { width, height: Math.round(view.height), pushed: Math.round(view.offsetTop), upright };
}

function insetsOf(probe: HTMLElement): Insets {
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(probe);
  return {
    top: Number.parseFloat(paddingTop),
    right: Number.parseFloat(paddingRight),
    bottom: Number.parseFloat(paddingBottom),
    left: Number.parseFloat(paddingLeft),
  };
}
