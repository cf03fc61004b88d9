import { expect, test, vi } from "vitest";
import { KVPainter } from "./KVPainter";
import { strokeOf } from "./strokes";

test("a late stroke is added to the picture, but everything is drawn again if others lie on it", () => {
  class Shape {
    addPath() {}
    translate = () => this;
    scale = () => this;
  }
  vi.stubGlobal("Path2D", Shape);
  vi.stubGlobal("DOMMatrix", Shape);
  vi.stubGlobal("devicePixelRatio", 1);
  let drawn = 0;
  const context = { setTransform() {}, stroke: () => (drawn += 1) };
  const painter = new KVPainter({ getContext: () => context } as unknown as HTMLCanvasElement, "7");
  const area = { width: 800, height: 450 };
  const line = (paintId: number, x: number) => {
    const points = [x, x + 500].map((end) => ({ x: end, y: end / 2 }));
    const content = strokeOf(points, "line", { color: "FF0000", width: 1 }, area);
    return { uid: "8", pageId: 1, paintId, timeStamp: paintId, content };
  };
  const [first, beside, across, last] = [line(1, 0), line(2, 1000), line(3, 2300), line(4, 2000)];
  // Browsers draw it, but where it lies is unknown.
  const content = { ...first.content, svg: first.content.svg.replace(/ d="[^"]*"/, ' d="M0 0L8000 4000"') };
  const strange = { ...line(0, 0), content };
  const steps = [
    [first, last],
    [first, beside, last],
    [first, beside, across, last],
    [first, beside, across],
    [strange, first, beside, across],
  ];
  const counts = steps.map((strokes) => {
    drawn = 0;
    painter.paint(strokes, area);
    return drawn;
  });
  expect(counts).toEqual([2, 1, 4, 3, 4]);
  vi.unstubAllGlobals();
});
