/*
 * Shows two tab bars with their pages, each pair joined by a controller of its own, so that
 * switching one leaves the other alone. The first page of the upper pair also holds a search
 * field, a number picker, a slider and a button. That button raises a count displayed in the lower
 * bar, which shows that a tab's title can change while the bar is in use.
 */
import { useState } from "react";
import { HorizontalNumberPickerWidget } from "../../../app/components/choices/HorizontalNumberPickerWidget";
import { Slider } from "../../../app/components/choices/Slider";
import { KVSearchWidget } from "../../../app/components/fields/KVSearchWidget";
import { KVTabBar } from "../../../app/components/tabs/KVTabBar";
import { TabController } from "../../../app/components/tabs/TabController";
import { TabPages } from "../../../app/components/tabs/TabPages";
import { getLocale } from "../../../app/core/texts/KVLocale";

export function Tabs() {
  // Made in the state's initialiser so that the bar and its pages keep the same controller through
  // all renders. One made in the body would be replaced whenever a value here changes.
  const [login] = useState(() => new TabController());
  const [members] = useState(() => new TabController());
  const loginTabs = [getLocale("Sign_login_phone"), getLocale("Sign_login_account")];
  // The pages take these plain words, while the lower bar replaces the third by an element with
  // the count in red. Both must keep the same order and number.
  const memberTabs = [getLocale("Meeting_member"), getLocale("Sign_tab_contact"), getLocale("Sign_tab_me")];
  const [level, setLevel] = useState(3);
  const [width, setWidth] = useState(1);
  const [requests, setRequests] = useState(2);
  return (
    <div style={{ display: "flex", flexDirection: "column", height: "100%", background: "#fff" }}>
      <KVTabBar
        className="loginTabs"
        controller={login}
        tabs={loginTabs}
        isScrollable
        tabSpacing={10}
        hasIndicator={false}
      />
      <TabPages controller={login} tabs={loginTabs}>
        <div style={{ padding: 20, display: "grid", gap: 20 }}>
          <KVSearchWidget hintText={getLocale("Meeting_search_hint")} />
          <HorizontalNumberPickerWidget
            startIndex={level}
            selectCallBack={setLevel}
            label={getLocale("Meeting_ai_laboratory")}
          />
          <Slider value={width} min={1} max={10} onChanged={setWidth} label="Line width" />
          <p>{width}</p>
          <button type="button" onClick={() => setRequests(requests + 1)}>
            One more request
          </button>
        </div>
        <p>Second</p>
      </TabPages>
      <KVTabBar
        controller={members}
        tabs={[
          ...memberTabs.slice(0, 2),
          <span key="requests">
            {memberTabs[2]} (<span style={{ color: "var(--mainRedColor)" }}>{requests}</span>)
          </span>,
        ]}
      />
      <TabPages controller={members} tabs={memberTabs}>
        <p>One</p>
        <p>Two</p>
        <p>Three</p>
      </TabPages>
      <style>{".loginTabs { --chosenSize: 24px }"}</style>
    </div>
  );
}
