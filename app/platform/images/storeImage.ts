import { newId } from "../newId";
import { files } from "../storage/files";

/** Phones refuse canvases that are much larger. */
const longestSide = 4096;

/** The part of an image to keep, as fractions of its width and height. */
export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const whole: Area = { left: 0, top: 0, right: 1, bottom: 1 };

/**
 * Draws a picture into a new JPEG file, upright and no larger than asked, and answers its path. Each file has a new
 * name, so no upload replaces another.
 */
export async function storeImage(
  source: Blob | HTMLVideoElement,
  { longest = longestSide, area = whole }: { longest?: number; area?: Area } = {},
): Promise<string> {
  const picture = await createImageBitmap(source, { imageOrientation: "from-image" });
  const left = Math.round(area.left * picture.width);
  const top = Math.round(area.top * picture.height);
  const width = Math.max(1, Math.round(area.right * picture.width) - left);
  const height = Math.max(1, Math.round(area.bottom * picture.height) - top);
  const scale = Math.min(1, longest / Math.max(width, height));

  const canvas = document.createElement("canvas");
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  // JPEG has no transparency: transparent areas would turn black.
  const context = canvas.getContext("2d", { alpha: false }) as CanvasRenderingContext2D;
  context.fillStyle = "white";
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, left, top, width, height, 0, 0, canvas.width, canvas.height);
  picture.close();
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, "image/jpeg", 0.92));
  if (!blob) throw new Error("The picture cannot be stored");

  const path = `/temp/${newId()}.jpg`;
  await files.write(path, new Uint8Array(await blob.arrayBuffer()));
  return path;
}
