import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { Picture } from "../../components/pictures/Picture";
import { CommonAlert } from "../../core/CommonAlert";
import { KVToast } from "../../core/KVToast";
import { unawaited } from "../../core/log/KVLogger";
import type { PageStack } from "../../core/navigation/PageStack";
import { KVPermissionUtil } from "../../core/phone/KVPermissionUtil";
import { getLocale } from "../../core/texts/KVLocale";
import { isIOS } from "../../platform/device/platformKind";
import { drawPage } from "../board/drawPage";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import { WBLogger } from "../board/WBLogger";
import { WBUtil } from "../board/WBUtil";
import type { BoardSession } from "../session/BoardSession";
import styles from "./BoardPage.module.css";

/** In megabytes. */
const leastSpace = 50;

/** Saves the page, as it is at the tap, to the phone's album, after the user confirms. */
export async function saveBoard(session: BoardSession, settings: KVWBSettingModel, stack: PageStack): Promise<void> {
  const { acts, drawings } = session;
  const drawn = drawPage(drawings, settings.currentTool, acts.ownUid, WBUtil.area);
  const image = await drawn.catch((error) => WBLogger.log(`fail to save white board message : ${error}`));
  if (!image) {
    KVToast.show(getLocale("Wb_fail_to_save_image_try_to_once_again"));
    return;
  }
  if (!(await KVPermissionUtil.checkPermission(isIOS() ? "photos" : "storage"))) {
    KVToast.show(getLocale("Wb_request_camera_authority_fail"));
    return;
  }
  CommonAlert.showAlert(
    {
      title: getLocale("Wb_save_current_white_board_tips"),
      leftButtonTitle: getLocale("Cancel"),
      rightButtonTitle: getLocale("Common_sure"),
      dark: true,
      confirm: () => unawaited(store(image), "TWhiteBoard"),
    },
    stack,
  );
}

async function store(imageDates: Uint8Array): Promise<void> {
  if ((await KvLocalPlugin.getFreePhoneStorageInMB()) <= leastSpace)
    KVToast.show(getLocale("Wb_have_not_enough_space_to_save_image"));
  else if (await KvLocalPlugin.saveImageAction({ imageDates })) KVToast.showCustomWidget(() => <Saved />, 1);
  else KVToast.show(getLocale("Wb_fail_to_save_image_try_to_once_again"));
}

function Saved() {
  return (
    <div className={styles.saved}>
      <Picture name="whiteBoard/Wb_success_to_save_picture" size={50} />
      {getLocale("Wb_success_to_save_image_to_photo_album")}
    </div>
  );
}
