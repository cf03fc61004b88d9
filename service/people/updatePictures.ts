import { changeAccount, isOwnPicture, type Origins } from "../store/accounts";
import { changePicture } from "../store/companies";
import type { Store } from "../store/Store";

/** Gives uploaded pictures the service's present origin, and removes pictures that are on other websites. */
export function updatePictures(store: Store, origins: Origins): void {
  const update = (uid: string, images: string) => {
    changePicture(store, uid, images);
    changeAccount(store, uid, { images });
  };
  store.together(() => {
    const moved = store.rows<{ uid: string; path: string }>(
      `SELECT uid, path FROM accounts JOIN (SELECT uid, '/' || bucket || '/' || name path FROM uploads) USING (uid)
         WHERE substr(images, -length(path)) = path AND images <> ? || path`,
      origins.appOrigin,
    );
    for (const { uid, path } of moved) update(uid, origins.appOrigin + path);
    const all = store.rows<{ uid: string; images: string }>("SELECT uid, images FROM accounts WHERE images <> ''");
    for (const { uid, images } of all) if (!isOwnPicture(origins, images)) update(uid, "");
  });
}
