import { observer } from "mobx-react-lite";
import { type UIEvent, useLayoutEffect, useRef, useState } from "react";
import { KVBackgroundButton } from "../../../components/buttons/KVBackgroundButton";
import { KVStatusButton } from "../../../components/buttons/KVStatusButton";
import { Picture } from "../../../components/pictures/Picture";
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

/** Two pictures that show how an iPhone's own button begins to share the screen. */
export const KViOSScreenShareGuideWidget = observer(function KViOSScreenShareGuideWidget({
  onJumpGuiding,
}: {
  onJumpGuiding: () => void;
}) {
  const pager = useRef<HTMLDivElement>(null);
  const [isFirstPage, setFirstPage] = useState(true);
  const isVertical = KVMeetingRoomUtil.isVertical();
  const [first, second] = guideImages[isVertical ? "upright" : "onItsSide"][KVLocale.of().isEn ? "en" : "zh"];
  const turnTo = (page: 0 | 1, behavior: ScrollBehavior) => {
    const { current } = pager;
    current?.scrollTo({ left: page * current.clientWidth, behavior });
  };
  const width = useRef(0);
  useLayoutEffect(() => {
    width.current = pager.current?.clientWidth ?? 0;
  }, []);
  const onScroll = ({ currentTarget: { scrollLeft, clientWidth } }: UIEvent<HTMLElement>) => {
    if (clientWidth === width.current) return setFirstPage(scrollLeft < clientWidth / 2);
    // The phone was turned, which turns no page.
    width.current = clientWidth;
    turnTo(isFirstPage ? 0 : 1, "instant");
  };
  return (
    <div className={styles.guide} data-vertical={isVertical || undefined}>
      <div ref={pager} className={styles.pager} onScroll={onScroll}>
        <Picture name={first} />
        <Picture name={second} />
      </div>
      {isFirstPage ? (
        <KVStatusButton
          className={styles.next}
          picture="livingRoom/share_ios_guide_next"
          label={getLocale("Control_page_after")}
          onTap={() => turnTo(1, "smooth")}
        />
      ) : (
        <>
          <KVStatusButton
            className={styles.back}
            picture="livingRoom/share_ios_guide_pre"
            label={getLocale("Control_page_before")}
            onTap={() => turnTo(0, "smooth")}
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
