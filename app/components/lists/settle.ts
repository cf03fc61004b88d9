/** How many frames rows get to find their heights. */
const patience = 60;

/**
 * Runs a step in each frame until nothing moves any more. One is not enough in a long list: rows get their true heights
 * only when they are drawn, and each one moves those below. A step tells whether it found things at rest. Whoever
 * scrolls himself ends it, and so does the answer.
 */
export function settle(scroller: HTMLElement, step: () => boolean, onRest?: () => void): () => void {
  let frames = 0;
  let calm = 0;
  let request = 0;
  const end = () => {
    cancelAnimationFrame(request);
    for (const event of ["wheel", "touchstart", "keydown"]) scroller.removeEventListener(event, rest);
  };
  const rest = () => {
    end();
    onRest?.();
  };
  const run = () => {
    calm = step() ? calm + 1 : 0;
    frames += 1;
    if (calm > 2 || frames > patience) rest();
    else request = requestAnimationFrame(run);
  };
  for (const event of ["wheel", "touchstart", "keydown"]) scroller.addEventListener(event, rest, { passive: true });
  run();
  return end;
}
