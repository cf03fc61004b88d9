import { observer } from "mobx-react-lite";
import { KVRouter } from "../../core/navigation/KVRouter";
import type { PushedPage } from "../../core/navigation/PageStack";
import { headingId, usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { webViewType } from "../../platform/channels/channelNames";
import { PlatformView } from "../../platform/channels/PlatformView";
import { named } from "../buttons/named";
import { KVAppBar } from "../pages/KVAppBar";
import { Picture } from "../pictures/Picture";
import styles from "./KVWebView.module.css";
import { WebPage, type WebPageOptions } from "./WebPage";

/** Opens a web page in the app. `remove` of the returned page closes it. */
export function openWebPage(options: WebPageOptions): PushedPage {
  const page = new WebPage(options, { close: () => pushed.remove(), open: (url) => openWebPage({ url }) });
  const pushed = KVRouter.push({
    isForm: options.isForm ?? false,
    draw: () => <KVWebView page={page} />,
    mayPop() {
      options.backPressCallBack?.();
      return true;
    },
  });
  return pushed;
}

const KVWebView = observer(function KVWebView({ page }: { page: WebPage }) {
  const pushed = usePushedPage();
  const { options, title, isLoading } = page;
  const back = async () => {
    if (await page.goBack()) return;
    options.backPressCallBack?.();
    pushed.remove();
  };
  return (
    <div className={styles.page}>
      {options.navibarHidden ? (
        <PageOverlay page={page} onBack={back} />
      ) : (
        <KVAppBar title={title} leadingPress={back} />
      )}
      <div className={styles.content}>
        {isLoading && (
          <p role="status" className={styles.loading}>
            {getLocale("Web_is_loading")}
          </p>
        )}
        <PlatformView
          type={webViewType}
          params={{ initialUrl: options.url, javascriptChannelNames: Object.keys(page.channels) }}
          className={styles.view}
          onCreated={(id) => page.onCreated(id)}
        />
      </div>
    </div>
  );
});

/** Back button, title and the page's own button, over a page that fills the frame. */
const PageOverlay = observer(function PageOverlay({ page, onBack }: { page: WebPage; onBack: () => void }) {
  const { title, rightButton } = page;
  const pushed = usePushedPage();
  return (
    <header className={styles.overlay}>
      <button type="button" {...named(getLocale("Control_back"))} onClick={onBack}>
        <Picture name="personal/personal_photo_back" size={40} />
      </button>
      <h1 id={headingId(pushed)}>{title}</h1>
      {rightButton?.buttonType === 1 && (
        <button type="button" style={{ color: cssColor(rightButton.color) }} onClick={() => page.pressRightButton()}>
          {rightButton.text}
        </button>
      )}
    </header>
  );
});

/** Pages write colours as "#rrggbb" or "0xaarrggbb". */
function cssColor(color = ""): string {
  const [, alpha = "ff", rgb = "ffffff"] = /^(?:#|0x)*([\da-f]{2})?([\da-f]{6})$/i.exec(color) ?? [];
  return `#${rgb}${alpha}`;
}
