/*
 * Offers two sources for a portrait and takes the chosen photo to the page that crops it. Each
 * source first asks for its permission, then gives a path, or null if there is nothing to crop.
 * What a source throws is caught in one place, where it is logged and shown with the text for that
 * source.
 */
import { showChoices } from "../../components/dialogs/BottomSheet";
import { KVToast } from "../../core/KVToast";
import { KVLogger } from "../../core/log/KVLogger";
import { KVRouter } from "../../core/navigation/KVRouter";
import { KVPermissionUtil } from "../../core/phone/KVPermissionUtil";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { pickFromGallery } from "../../platform/images/pickImage";
import { takePicture } from "../../platform/images/takePicture";
import { openClipPhoto } from "./KVClipPhotoPage";

const tag = "KVAccountPage";

/** Lets the user choose or take a new portrait, and crop it. */
export function choosePhoto(): void {
  showChoices(getLocale("Header_Icon"), [
    { words: getLocale("User_select_in_photos"), onTap: () => frame(fromGallery, "User_photo_unusable") },
    { words: getLocale("User_upload_photo"), onTap: () => frame(fromCamera, "Avatar_upload_fail_and_retry") },
  ]);
}

/**
 * Catches its own errors, so the taps above can ignore the promise. A null path ends it without a
 * further message.
 */
async function frame(choose: () => Promise<string | null>, failure: TextKey): Promise<void> {
  try {
    const path = await choose();
    // Opening the crop page is awaited inside the try, so a photo that cannot be opened is
    // reported like one that cannot be chosen.
    if (path) KVRouter.push(await KVToast.whileWaiting(openClipPhoto(path)));
  } catch (error) {
    KVLogger.logError(`The photo cannot be used: ${error}`, tag);
    KVToast.show(getLocale(failure));
  }
}

async function fromGallery(): Promise<string | null> {
  if (!(await isAllowed("photos", "User_photo_permission"))) return null;
  return pickFromGallery((storing) => KVToast.whileWaiting(storing));
}

/** The camera gets its own page on the stack, so that going back closes only the camera. */
async function fromCamera(): Promise<string | null> {
  if (!(await isAllowed("camera", "User_photo_permisstion"))) return null;
  const closing = new AbortController();
  // The page draws nothing itself. Its disposal aborts the signal that the camera was given.
  const page = KVRouter.push({ overlay: true, draw: () => null, dispose: () => closing.abort() });
  const texts = { take: getLocale("User_upload_photo"), cancel: getLocale("Cancel") };
  // Runs after a failure as well as a picture; otherwise an empty page would stay on the stack.
  return takePicture(texts, closing.signal).finally(() => page.remove());
}

async function isAllowed(kind: "photos" | "camera", name: TextKey): Promise<boolean> {
  const isGranted = await KVPermissionUtil.checkPermission(kind);
  if (isGranted) return true;
  // Outside Chinese, a colon and a space separate the two texts.
  const gap = KVLocale.of().isZh ? "" : ": ";
  KVToast.show(getLocale("Meeting_setting_start") + gap + getLocale(name), { duration: 1 });
  return false;
}
