import { LocalStorage } from "../../app/core/preferences/LocalStorage";
import { onBackKey } from "../../app/platform/backKey";
import { clipboard } from "../../app/platform/clipboard";
import { devices } from "../../app/platform/device/devices";
import { permissions } from "../../app/platform/device/permissions";
import { frame, toFrame } from "../../app/platform/frame/frame";
import { landscape, portrait } from "../../app/platform/frame/orientation";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { imageAddress, imageCropper } from "../../app/platform/images/imageCropper";
import { pickFromGallery } from "../../app/platform/images/pickImage";
import { takePicture } from "../../app/platform/images/takePicture";
import { files } from "../../app/platform/storage/files";
import { SqliteFile } from "../../app/platform/storage/SqliteFile";

/** The phone's functions without an app: tests call them directly. */
const phone = {
  LocalStorage,
  SqliteFile,
  clipboard,
  devices,
  files,
  frame,
  imageAddress,
  imageCropper,
  landscape,
  onBackKey,
  permissions,
  pickFromGallery,
  portrait,
  takePicture,
  toFrame,
};

declare global {
  interface Window {
    phone: typeof phone;
  }
}

standInFrame(document.getElementById("app") as HTMLElement);
window.phone = phone;
