import { bridge } from "./wire/bridge";
import { bytes, text } from "./wire/kinds";
import { asText, UnreadableError } from "./wire/readers";

interface Picture {
  data: Uint8Array;
  fileName: string;
  /** Allows to store this file in this bucket. */
  token: string;
  bucket: string;
  appVersion: string;
}

/** How the picture is to be served, in pixels. */
interface CropStyle {
  /** Only the modes 4 and 5 know an offset. */
  mode: 0 | 1 | 2 | 3 | 4 | 5;
  width: number;
  height: number;
  dx?: number;
  dy?: number;
}

const storage = bridge(
  { channel: "portixblobix" },
  {
    getPlatformVersion: { reply: asText },
    uploadImage: {
      args: {
        kUploadImageData: bytes,
        kUploadImageFileName: text,
        kUploadImageToken: text,
        kUploadImageBucket: text,
        kUploadImageAppVersion: text,
      },
      reply: (address) => {
        if (address === "") throw new UnreadableError("An address", address);
        return asText(address);
      },
    },
  },
);

/** Stores pictures that others see. */
export const Portixblobix = {
  platformVersion: storage.getPlatformVersion,

  /** The address of the stored picture, in the wanted style. */
  async uploadImage(picture: Picture, style?: CropStyle): Promise<string> {
    try {
      const address = await storage.uploadImage({
        kUploadImageData: picture.data,
        kUploadImageFileName: picture.fileName,
        kUploadImageToken: picture.token,
        kUploadImageBucket: picture.bucket,
        kUploadImageAppVersion: picture.appVersion,
      });
      return style ? address + rendition(style) : address;
    } catch (error) {
      throw new Error(`Unable to uploadImage:${error instanceof Error ? error.message : error}`, { cause: error });
    }
  },
};

function rendition({ mode, width, height, dx, dy }: CropStyle): string {
  const size = `?imageview/${mode}/w/${decimal(width)}/h/${decimal(height)}`;
  if (mode < 4) return size;
  return [size, dx !== undefined && `/dx/${dx}`, dy !== undefined && `/dy/${dy}`].filter(Boolean).join("");
}

/** Sizes always show a decimal point. */
function decimal(size: number): string {
  return Number.isInteger(size) ? size.toFixed(1) : String(size);
}
