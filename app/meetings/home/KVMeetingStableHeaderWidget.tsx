import { observer } from "mobx-react-lite";
import { KVBackgroundButton } from "../../components/buttons/KVBackgroundButton";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import { homeActions } from "./homeActions";
import styles from "./KVMeetingStableHeaderWidget.module.css";

/** Keeps the home tab's title and actions in reach while its list is scrolled. */
export const KVMeetingStableHeaderWidget = observer(function KVMeetingStableHeaderWidget() {
  return (
    <header className={styles.bar}>
      <h1>{getLocale("sign_tab_meeting")}</h1>
      <div className={styles.actions}>
        {homeActions.map(({ title, smallPicture, onTap }) => (
          <KVBackgroundButton
            key={title}
            className={styles.action}
            borderRadius={5}
            normalBgColor="var(--mainBgLowColor)"
            highlightBgColor="var(--mainBgHighlightColor)"
            onTap={() => onTap(true)}
          >
            <Picture name={smallPicture} size={24} />
            {getLocale(title)}
          </KVBackgroundButton>
        ))}
      </div>
    </header>
  );
});
