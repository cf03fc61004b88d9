import { expect, test } from "vitest";
import { pictures } from "../app/components/pictures/pictures";
import { drawPicture } from "./drawPictures";

test("every picture is drawn, in colours that the sheet has", () => {
  const drawings = Object.entries(pictures).map(([name, picture]) => drawPicture(name, picture));
  for (const drawing of drawings) expect(drawing).toMatch(/^<svg .*<(path|rect|circle) .*<\/svg>\s*$/s);
  expect(drawings.join()).not.toMatch(/NaN|undefined|var\(/);
});
