import { observer } from "mobx-react-lite";
import { useState } from "react";
import { KVBackgroundButton } from "../../../components/buttons/KVBackgroundButton";
import { KVStatusButton } from "../../../components/buttons/KVStatusButton";
import { Picture } from "../../../components/pictures/Picture";
import { TabController } from "../../../components/tabs/TabController";
import { TabPages } from "../../../components/tabs/TabPages";
import { getLocale, KVLocale } from "../../../core/texts/KVLocale";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import styles from "./KViOSScreenShareGuideWidget.module.css";

const guideImages = {
  upright: {
    en: ["livingRoom/iOS_ShareScreen_guide_potrait_en_01", "livingRoom/iOS_ShareScreen_guide_potrait_en_02"],
    zh: ["livingRoom/iOS_ShareScreen_guide_potrait_zh_01", "livingRoom/iOS_ShareScreen_guide_potrait_zh_02"],
  },
  onItsSide: {
    en: ["livingRoom/share_ios_guide_1_en", "livingRoom/share_ios_guide_2_en"],
    zh: ["livingRoom/share_ios_guide_1", "livingRoom/share_ios_guide_2"],
  },
} as const;

/** Two pictures that explain how to share the screen with the iPhone's own button. */
export const KViOSScreenShareGuideWidget = observer(function KViOSScreenShareGuideWidget({
  onJumpGuiding,
}: {
  onJumpGuiding: () => void;
}) {
  const [pages] = useState(() => new TabController());
  const isVertical = KVMeetingRoomUtil.isVertical();
  const [first, second] = guideImages[isVertical ? "upright" : "onItsSide"][KVLocale.of().isEn ? "en" : "zh"];
  return (
    <div className={styles.guide} data-vertical={isVertical || undefined}>
      <TabPages controller={pages} className={styles.pager}>
        <Picture name={first} />
        <Picture name={second} />
      </TabPages>
      {pages.index === 0 ? (
        <KVStatusButton
          className={styles.next}
          picture="livingRoom/share_ios_guide_next"
          label={getLocale("Control_page_after")}
          onTap={() => pages.animateTo(1)}
        />
      ) : (
        <>
          <KVStatusButton
            className={styles.back}
            picture="livingRoom/share_ios_guide_pre"
            label={getLocale("Control_page_before")}
            onTap={() => pages.animateTo(0)}
          />
          <KVBackgroundButton
            className={styles.known}
            onTap={onJumpGuiding}
            width={isVertical ? 210 : 90}
            height={34}
            normalBgColor="var(--mainTabItemColor)"
            opacity={0.8}
          >
            {getLocale("I_know")}
          </KVBackgroundButton>
        </>
      )}
    </div>
  );
});
