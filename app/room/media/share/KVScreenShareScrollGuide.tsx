import { KVBackgroundButton } from "../../../components/buttons/KVBackgroundButton";
import { Picture } from "../../../components/pictures/Picture";
import { getLocale } from "../../../core/texts/KVLocale";
import styles from "./LivingUIPresentation.module.css";

/** Shows how to hide the strip. The swipe already works while the guide is open. */
export function KVScreenShareScrollGuide({ stripHeight, onKnowTap }: { stripHeight: number; onKnowTap: () => void }) {
  return (
    <div className={styles.guide} style={{ marginBottom: stripHeight }}>
      <Picture name="livingRoom/share_pan_guide" size={110} />
      <p>{getLocale("Meeting_pan_down_close")}</p>
      <KVBackgroundButton
        onTap={onKnowTap}
        width={180}
        height={44}
        borderRadius={22}
        normalBgColor="var(--mainTabItemColor)"
        opacity={0.8}
      >
        {getLocale("I_know")}
      </KVBackgroundButton>
    </div>
  );
}
