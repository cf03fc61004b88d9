import { observer } from "mobx-react-lite";
import { Cover } from "../../components/motion/Cover";
import { Picture } from "../../components/pictures/Picture";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./KVClipPhotoPage.module.css";
import { KVClipPhotoPageState } from "./KVClipPhotoPageState";
import { PhotoView } from "./PhotoView";

/** Lets the user crop a photo for his profile. The page deletes the file when it closes. */
export async function openClipPhoto(path: string): Promise<Page> {
  const state = await KVClipPhotoPageState.load(path);
  return { draw: () => <KVClipPhotoPage state={state} />, dispose: () => state.dispose() };
}

const KVClipPhotoPage = observer(function KVClipPhotoPage({ state }: { state: KVClipPhotoPageState }) {
  const page = usePushedPage();
  return (
    <div className={styles.page}>
      <button
        type="button"
        className={styles.back}
        aria-label={getLocale("Control_back")}
        onClick={() => page.remove()}
      >
        <Picture name="personal/personal_photo_back" size={40} />
      </button>
      <Cover isShown={state.saving.isBusy}>
        <PhotoView address={state.address} frame={state.frame} />
        <button type="button" className={styles.save} onClick={() => void state.save(page)}>
          {getLocale("User_save")}
        </button>
      </Cover>
    </div>
  );
});
