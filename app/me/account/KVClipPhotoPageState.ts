import { makeAutoObservable } from "mobx";
import { Portixblobix } from "../../bridges/Portixblobix";
import { mayAct } from "../../core/ClickUtil";
import { KVConfig } from "../../core/KVConfig";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import type { PushedPage } from "../../core/navigation/PageStack";
import { OneAtATime } from "../../core/OneAtATime";
import { getLocale } from "../../core/texts/KVLocale";
import { imageAddress, imageCropper } from "../../platform/images/imageCropper";
import { files } from "../../platform/storage/files";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { PhotoFrame } from "./PhotoFrame";

const tag = "KVClipPhotoPage";

/** In CSS pixels. The largest size at which portraits are shown. */
const portraitSize = 80;
/** In pixels: that size on a screen with three pixels per CSS pixel. Not larger, as all member lists load it. */
const uploadedSize = 240;

/** In pixels. A narrower photo would be blurred in the frame. */
const narrowestPhoto = 16;

/** A photo that the user crops and saves as his portrait. */
export class KVClipPhotoPageState {
  readonly saving = new OneAtATime();

  private constructor(
    private readonly path: string,
    readonly address: string,
    readonly frame: PhotoFrame,
  ) {
    makeAutoObservable(this, {}, { name: "KVClipPhotoPageState", deep: false });
  }

  /** Rejects if the photo cannot be read or is too narrow. */
  static async load(path: string): Promise<KVClipPhotoPageState> {
    const address = await imageAddress(path);
    const photo = new Image();
    photo.src = address;
    await photo.decode();
    const { naturalWidth, naturalHeight } = photo;
    const state = new KVClipPhotoPageState(path, address, new PhotoFrame(naturalWidth, naturalHeight));
    if (Math.min(naturalWidth, naturalHeight) >= narrowestPhoto) return state;
    state.dispose();
    throw new Error(`Only a strip of ${naturalWidth} x ${naturalHeight}`);
  }

  /** After a failure, the page stays open and unchanged. If the user leaves during the upload, the photo is dropped. */
  save(page: PushedPage): Promise<void> {
    return this.saving.run(async () => {
      if (!mayAct({ offline: "Sign_bad_network" })) return;
      try {
        const headUrl = await this.upload();
        if (!page.isOpen) return;
        const { rescode } = await KVUserInfoPBModel.vmtgGrpmgrSetUserInfo({ headUrl });
        KVLogger.logInfo(`vmtgGrpmgrSetUserInfo.res.rescode  ${rescode}`, tag);
        if (rescode !== 0) throw new Error(`The service refuses it: ${rescode}`);
        page.remove();
      } catch (error) {
        KVLogger.logError(`The portrait is not saved: ${error}`, tag);
        if (page.isOpen) KVToast.show(getLocale("Avatar_upload_fail_and_retry"));
      }
    });
  }

  dispose(): void {
    URL.revokeObjectURL(this.address);
    unawaited(files.remove(this.path), tag);
  }

  private async upload(): Promise<string> {
    const whole = await imageCropper.crop(this.path, this.frame.area);
    const small = await imageCropper.sample(whole, uploadedSize).finally(() => files.remove(whole));
    try {
      const fileName = small.slice(small.lastIndexOf("/") + 1);
      const bucket = KVConfig.getKestova();
      const { rescode, token } = await KVUserInfoPBModel.vmtgCreateBlobixToken({ filename: fileName, bucket });
      if (rescode !== 0) throw new Error(`No token: ${rescode}`);
      const picture = { data: await files.read(small), fileName, token, bucket, appVersion: KVConfig.getVersion() };
      const size = portraitSize * devicePixelRatio;
      const address = await Portixblobix.uploadImage(picture, { mode: 4, width: size, height: size });
      KVLogger.logInfo(`Portixblobix result ${address}`, tag);
      return address;
    } finally {
      unawaited(files.remove(small), tag);
    }
  }
}
