import { changeAccount } from "../store/accounts";
import { changePicture } from "../store/companies";
import type { Store } from "../store/Store";

/** Updates the addresses of uploaded pictures after the service has moved to another origin. */
export function movePictures(store: Store, appOrigin: string): void {
  store.together(() => {
    const moved = store.rows<{ uid: string; path: string }>(
      `SELECT uid, path FROM accounts JOIN (SELECT uid, '/' || bucket || '/' || name path FROM uploads) USING (uid)
         WHERE substr(images, -length(path)) = path AND images <> ? || path`,
      appOrigin,
    );
    for (const { uid, path } of moved) {
      const images = appOrigin + path;
      changePicture(store, uid, images);
      changeAccount(store, uid, { images });
    }
  });
}
