import { expect, test } from "vitest";
import { type PictureName, pictures } from "../app/components/pictures/pictures";
import { drawPicture } from "./drawPictures";

test("every picture is drawn, in colours that the sheet has", () => {
  const drawings = Object.keys(pictures).map((name) => drawPicture(name as PictureName));
  for (const drawing of drawings) expect(drawing).toMatch(/^<svg .*<(path|rect|circle) .*<\/svg>\s*$/s);
  expect(drawings.join()).not.toMatch(/NaN|undefined|var\(/);
});
