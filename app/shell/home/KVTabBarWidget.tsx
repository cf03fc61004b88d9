import { observer } from "mobx-react-lite";
import { Picture } from "../../components/pictures/Picture";
import { DropOnError, headingId, usePushedPage } from "../../core/navigation/PageStackView";
import { TabBarManager } from "../../core/navigation/TabBarManager";
import { getLocale } from "../../core/texts/KVLocale";
import { homeTabs, showTab } from "./homeTabs";
import styles from "./KVTabBarWidget.module.css";

/** The home page of signed-in users. The pages of hidden tabs stay mounted. */
export const KVTabBarWidget = observer(function KVTabBarWidget() {
  const page = usePushedPage();
  const { selectIndex } = TabBarManager;
  return (
    <div className={styles.home}>
      <div className={styles.pages}>
        {homeTabs.map(({ name, Page }, index) => (
          <div key={name} className={styles.page} inert={index !== selectIndex}>
            <DropOnError pushed={page}>{Page && <Page />}</DropOnError>
          </div>
        ))}
        <Picture name="base/meeting_tabbar_blur" className={styles.blur} />
      </div>
      <nav className={styles.bar}>
        {homeTabs.map(({ name, facts: { label } }, index) => (
          <button
            key={name}
            id={index === selectIndex ? headingId(page) : undefined}
            type="button"
            aria-current={index === selectIndex ? "page" : undefined}
            onClick={() => showTab(index)}
          >
            {/* Both pictures are always mounted, so that a tap never waits for one to load. */}
            <Picture name={`base/tab_${name}_unsel`} size={26} />
            <Picture name={`base/tab_${name}_sel`} size={26} />
            {getLocale(label)}
          </button>
        ))}
      </nav>
    </div>
  );
});
