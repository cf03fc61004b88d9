import { observer } from "mobx-react-lite";
import { named } from "../../components/buttons/named";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import { KVMeetingRoomUtil } from "../core/KVMeetingRoomUtil";
import { useRoomController } from "../core/RoomProvider";
import type { OnlineUser } from "../core/state/OnlineUser";
import { KVMicVolumeWidget } from "./KVMicVolumeWidget";
import styles from "./MediaCell.module.css";
import type { Place, PlaceKind } from "./Place";

/**
 * The texts and icons over a member's video: his name, microphone and network. Without a video, his name in large
 * letters.
 */
export const MediaCell = observer(function MediaCell({
  usr,
  place: { x, y, width, height },
  kind,
  isSeen,
}: {
  usr: OnlineUser;
  place: Place;
  kind: PlaceKind;
  isSeen: () => boolean;
}) {
  const room = useRoomController();
  const hasVideo = !usr.isVideoOff && (usr.isSelf || usr.videoPlay);
  const isAtBottom = kind === "whole" || kind === "strip" || (kind === "quarter" && y > height);
  // Upright, these cells are too narrow for a name between the marks at the bottom.
  const isNamedAbove = (kind === "corner" || (kind === "strip" && hasVideo)) && KVMeetingRoomUtil.isVertical();
  return (
    <article
      aria-label={usr.userName}
      data-kind={kind}
      className={styles.cell}
      style={{ left: x, top: y, width, height }}
    >
      {!hasVideo && <strong className={styles.still}>{usr.userName}</strong>}
      {isNamedAbove && <span className={styles.above}>{usr.isSelf ? getLocale("Sign_tab_me") : usr.userName}</span>}
      <footer data-still={!hasVideo || undefined} data-low={isAtBottom || undefined}>
        <MicrophoneMark usr={usr} isSeen={isSeen} />
        {!usr.canUseNetwork && (
          <Picture name="livingRoom/ic_network_no" size={20} alt={getLocale("Internet_is_not_work")} />
        )}
        {hasVideo && !isNamedAbove && <span className={styles.name}>{usr.userName}</span>}
        <button
          type="button"
          className={styles.more}
          {...named(`${usr.userName}: ${getLocale("Meeting_more")}`)}
          onClick={() => room.onMoreActionTap(usr)}
        >
          <Picture name="livingRoom/ic_more" size={20} />
        </button>
      </footer>
    </article>
  );
});

/**
 * A view of its own, as the volume changes twice a second: only this one redraws. The cell has a frame while he speaks.
 */
const MicrophoneMark = observer(function MicrophoneMark({ usr, isSeen }: { usr: OnlineUser; isSeen: () => boolean }) {
  if (usr.isAudioOff) return <Picture name="livingRoom/ic_audio_off" size={20} alt={getLocale("Meeting_micro_off")} />;
  const volume = isSeen() ? usr.volume : 0;
  return (
    <span data-speaks={volume >= 10 || undefined}>
      <KVMicVolumeWidget volume={volume} size={20} />
    </span>
  );
});
