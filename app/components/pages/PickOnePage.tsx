import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { Picture } from "../pictures/Picture";
import { ItemDetail } from "../rows/ItemDetail";
import { KVPage } from "./KVPage";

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

/** A page with a long list, from which the user picks one row. */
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
    <KVPage title={title}>
      <ul ref={list}>
        {rows.map((row) => (
          <li key={row.key}>
            <ItemDetail
              title={`${row.label} ${row.name}`}
              showArrow={false}
              isCurrent={row.key === chosen}
              onTap={() => {
                onPick(row);
                page.remove();
              }}
            >
              {row.key === chosen && <Picture name="country/country_select" />}
            </ItemDetail>
          </li>
        ))}
      </ul>
    </KVPage>
  );
});
