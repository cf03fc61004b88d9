import { files } from "../storage/files";
import { type Area, storeImage } from "./storeImage";

/** Both leave the file as it is and answer the path of a new one. */
export const imageCropper = {
  /** The same picture with at most that many pixels on its longer side. */
  async sample(path: string, pixels: number): Promise<string> {
    return storeImage(await blobOf(path), { longest: Math.round(pixels) });
  },

  /** That part of the picture. */
  async crop(path: string, area: Area): Promise<string> {
    return storeImage(await blobOf(path), { area });
  },
};

/** For an `img`, until `URL.revokeObjectURL`. */
export async function imageAddress(path: string): Promise<string> {
  return URL.createObjectURL(await blobOf(path));
}

async function blobOf(path: string): Promise<Blob> {
  return new Blob([(await files.read(path)) as Uint8Array<ArrayBuffer>], { type: "image/jpeg" });
}
