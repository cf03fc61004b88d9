import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { Picture } from "../pictures/Picture";
import { KVPage } from "./KVPage";
import styles from "./PickOnePage.module.css";

interface Row {
  key: string;
  label: string;
  name: string;
}

interface PickOneProps {
  title: string;
  rows: readonly Row[];
  /** The key of the row in use. It gets a check mark, and the list opens at it. */
  chosen: string;
  onPick: (row: Row) => void;
}

/** A page with a long list, of which the user picks one row. */
export function pickOne(question: PickOneProps): Page {
  return { draw: () => <PickOnePage {...question} /> };
}

const PickOnePage = observer(function PickOnePage({ title, rows, chosen, onPick }: PickOneProps) {
  const page = usePushedPage();
  const list = useRef<HTMLUListElement>(null);
  useLayoutEffect(() => {
    list.current?.querySelector("[aria-current]")?.scrollIntoView({ block: "center" });
  }, []);
  return (
    <KVPage title={title} className={styles.page}>
      <ul ref={list}>
        {rows.map((row) => (
          <li key={row.key}>
            <button
              type="button"
              aria-current={row.key === chosen || undefined}
              onClick={() => {
                onPick(row);
                page.remove();
              }}
            >
              {row.label}
              <span>{row.name}</span>
              {row.key === chosen && <Picture name="country/country_select" />}
            </button>
          </li>
        ))}
      </ul>
    </KVPage>
  );
});
