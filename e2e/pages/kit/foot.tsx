/*
 * Draws a page with a search head, a long list of people and a foot that holds a field and a
 * button. The action in the bar and the button in the foot run the same function, which raises the
 * page's waiting flag until a timer ends. Tapping a person puts the name into the foot's field.
 */
import { useState } from "react";
import { MainButton } from "../../../app/components/buttons/MainButton";
import { KVSearchWidget } from "../../../app/components/fields/KVSearchWidget";
import { KVTextField } from "../../../app/components/fields/KVTextField";
import { LongList } from "../../../app/components/lists/long/LongList";
import { AppBarButton } from "../../../app/components/pages/AppBarButton";
import { KVPage } from "../../../app/components/pages/KVPage";
import { PersonRow } from "../../../app/components/rows/PersonRow";
import { getLocale } from "../../../app/core/texts/KVLocale";

/**
 * The number makes each name unique, which matters because the list uses the name itself as the
 * row's key.
 */
const people = Array.from({ length: 5000 }, (_, place) => `Person ${place}`);

/** Its two buttons start work that takes two seconds. */
export function Foot() {
  const [isWaiting, setWaiting] = useState(false);
  const [count, setCount] = useState(0);
  const [text, setText] = useState("");
  const work = async () => {
    setWaiting(true);
    // Counts starts, not completions: the action's title goes from (0) to (1) at once, while the
    // wait is still running. The updater form adds to the latest count even if `work` comes from
    // an earlier render.
    setCount((count) => count + 1);
    await new Promise((resolve) => setTimeout(resolve, 2000));
    setWaiting(false);
  };
  return (
    <KVPage
      title={getLocale("Address_Book_Add_Members")}
      showCancel
      actions={<AppBarButton onTap={work}>{`${getLocale("Common_sure")} (${count})`}</AppBarButton>}
      isWaiting={isWaiting}
      head={<KVSearchWidget hintText={getLocale("Address_Book_Search_Member")} />}
      foot={
        <div style={{ display: "grid", gridTemplateColumns: "1fr 100px", gap: 10, padding: "8px 16px" }}>
          <KVTextField value={text} onChanged={setText} hintText={getLocale("User_psd")} textAlign="left" />
          <MainButton onTap={work}>{getLocale("Invite_add")}</MainButton>
        </div>
      }
    >
      <LongList
        rows={people}
        keyOf={(name) => name}
        draw={(name) => <PersonRow name={name} portrait="" onTap={() => setText(name)} />}
      />
    </KVPage>
  );
}
