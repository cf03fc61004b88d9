import { inLayers, prepareCanvas, type Tool } from "./KVPainter";
import { drawStroke } from "./KVSvgPainter";
import type { Drawing } from "./Paint";
import { TextPainter } from "./TextPainter";
import type { Size } from "./WBUtil";
import { textsIn } from "./writings";

/** The colour that the board has on screen: black under a dark grey layer. */
const boardColor = "#1f1f1f";

/** Draws a page as a PNG file, one pixel for each pixel of the drawing area. */
export async function drawPage(
  drawings: readonly Drawing[],
  tool: Tool,
  ownUid: string,
  area: Size,
): Promise<Uint8Array> {
  const canvas = document.createElement("canvas");
  const context = prepareCanvas(canvas, area, 1);
  context.fillStyle = boardColor;
  context.fillRect(0, 0, area.width, area.height);
  for (const stroke of inLayers(drawings, tool, ownUid)) drawStroke(context, stroke, area, stroke.uid === ownUid);
  const texts = new TextPainter(context);
  for (const drawing of textsIn(drawings)) {
    const box = texts.boxOf(drawing, area, drawing.uid === ownUid);
    if (box) texts.draw(box);
  }
  const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!file) throw new Error("The picture is too large");
  return new Uint8Array(await file.arrayBuffer());
}
