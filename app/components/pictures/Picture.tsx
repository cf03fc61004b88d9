import type { PictureName } from "./pictures";

/** Where the build puts the pictures. */
declare const __PICTURES__: string;

export interface PictureProps {
  name: PictureName;
  /** Width and height in pixels; left out where styles give them. */
  size?: number | readonly [width: number, height: number] | undefined;
  /** Its text for screen readers. Most pictures need none, because their text stands beside them. */
  alt?: string;
  className?: string | undefined;
}

const addressOf = (name: PictureName) => `${__PICTURES__}/${name}.svg`;

/** Holds the images, so that the browser keeps them in memory. */
const loaded = new Map<PictureName, HTMLImageElement>();

/** Loads a picture in advance that may be needed without a network. */
export function loadPicture(name: PictureName): void {
  if (loaded.has(name)) return;
  const image = new Image();
  image.onerror = () => retry(image);
  image.src = addressOf(name);
  loaded.set(name, image);
}

/** Without this, a picture whose loading was cut off stays broken. */
function retry(image: HTMLImageElement): void {
  const { src } = image;
  setTimeout(() => {
    // It may show another picture by now.
    if (image.src === src) image.src = src;
  }, 3000);
}

export function Picture({ name, size, alt = "", className }: PictureProps) {
  const [width, height] = typeof size === "number" ? [size, size] : (size ?? []);
  // Decoded together with the page, so that a loaded picture never flickers.
  return (
    <img
      src={addressOf(name)}
      width={width}
      height={height}
      alt={alt}
      className={className}
      decoding="sync"
      draggable={false}
      onError={({ currentTarget }) => retry(currentTarget)}
    />
  );
}
