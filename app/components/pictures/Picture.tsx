import type { PictureName } from "./pictures";

/** Where the build puts the pictures. */
declare const __PICTURES__: string;

export interface PictureProps {
  name: PictureName;
  /** Width and height in pixels; left out where styles give them. */
  size?: number | readonly [width: number, height: number] | undefined;
  /** What it says to whoever doesn't see it. Most pictures stand beside their words and say nothing. */
  alt?: string;
  className?: string | undefined;
}

const addressOf = (name: PictureName) => `${__PICTURES__}/${name}.svg`;

/** Kept, so that the browser keeps them too. */
const loaded = new Map<PictureName, HTMLImageElement>();

/** For a picture that is wanted when there may be no network any more. */
export function loadPicture(name: PictureName): void {
  if (loaded.has(name)) return;
  const image = new Image();
  image.src = addressOf(name);
  loaded.set(name, image);
}

export function Picture({ name, size, alt = "", className }: PictureProps) {
  const [width, height] = typeof size === "number" ? [size, size] : (size ?? []);
  // Decoded with the page that shows it, so that a picture already loaded never blinks.
  return (
    <img
      src={addressOf(name)}
      width={width}
      height={height}
      alt={alt}
      className={className}
      decoding="sync"
      draggable={false}
    />
  );
}
