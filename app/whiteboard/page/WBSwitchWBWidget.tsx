import { observer } from "mobx-react-lite";
import { whiteboardLimits } from "../../../protocol/whiteboardLimits";
import { KVStatusButton } from "../../components/buttons/KVStatusButton";
import { KVToast } from "../../core/KVToast";
import { NetUtil } from "../../core/phone/NetUtil";
import { getLocale } from "../../core/texts/KVLocale";
import type { BoardSession } from "../session/BoardSession";
import type { RoomWhiteboard } from "../session/RoomWhiteboard";
import styles from "./BoardPage.module.css";

const { lastPage } = whiteboardLimits;

/** The number of the current page, and the arrows that turn it for all members. */
export const WBSwitchWBWidget = observer(function WBSwitchWBWidget({
  board,
  session,
}: {
  board: RoomWhiteboard;
  session: BoardSession;
}) {
  const { pageId } = session;
  const turn = (way: -1 | 1) => {
    const page = pageId + way;
    if (page < 1) KVToast.show(getLocale("Wb_first_page"), { duration: 1 });
    else if (page > lastPage) KVToast.show(getLocale("Wb_last_page"), { duration: 1 });
    else if (!NetUtil.hasNetwork()) KVToast.show(getLocale("Sign_bad_network"));
    else if (!board.mayDraw) KVToast.show(getLocale("Wb_switch_forbidden"));
    else void KVToast.whileWaiting(session.goPage(page), { takesTouches: false });
  };
  return (
    <div className={styles.pages}>
      <KVStatusButton
        picture="whiteBoard/wb-switch-left"
        label={getLocale("Control_page_before")}
        width={40}
        height={40}
        onTap={() => turn(-1)}
      />
      <span role="status">
        {pageId}/{lastPage}
      </span>
      <KVStatusButton
        picture="whiteBoard/wb-switch-right"
        label={getLocale("Control_page_after")}
        width={40}
        height={40}
        onTap={() => turn(1)}
      />
    </div>
  );
});
