import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useDeferredValue, useEffect, useState } from "react";
import { KVSearchWidget } from "../../../components/fields/KVSearchWidget";
import { LongList } from "../../../components/lists/long/LongList";
import { ScrollerContext } from "../../../components/lists/long/ScrollerContext";
import { KVPage } from "../../../components/pages/KVPage";
import { KVTabBar } from "../../../components/tabs/KVTabBar";
import { TabController } from "../../../components/tabs/TabController";
import { TabPages } from "../../../components/tabs/TabPages";
import { KVEventBusUtils, KVSearchEventBus } from "../../../core/events/KVEventBusUtils";
import type { Page } from "../../../core/navigation/PageStack";
import { KVMeetingRoomMemberReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { useRoomController } from "../../core/RoomProvider";
import type { CommonDataModel } from "../../core/state/CommonDataModel";
import type { OnlineUser } from "../../core/state/OnlineUser";
import styles from "./MemberList.module.css";
import { MemberRow } from "./MemberRow";

/** All members, those who may speak, and those who ask for the microphone or the camera. */
const lists = [
  { title: "Common_all", membersOf: ({ members }: CommonDataModel) => members.onlineList },
  { title: "Meeting_speaking", membersOf: ({ members }: CommonDataModel) => members.speakingList },
  { title: "Meeting_applying", membersOf: ({ requests }: CommonDataModel) => requests.requestingList },
] as const;
const applying = 2;

type List = (typeof lists)[number];

/** Opens the list of members. */
export function openMemberList(): Page {
  const tabs = new TabController();
  KVMeetingRoomMemberReport.reportMemberPageShow();
  return { name: "memberList", draw: () => <MemberList tabs={tabs} /> };
}

const MemberList = observer(function MemberList({ tabs }: { tabs: TabController }) {
  const [wanted, setWanted] = useState("");
  const { requests } = useRoomController().dataModel;
  // The hidden lists are drawn later, so that the visible one appears sooner.
  const hasOpened = useDeferredValue(true, false);

  // Clears the search when the user switches to another list.
  useEffect(() => reaction(() => tabs.index, emptySearch), [tabs]);
  // Removes the mark when the user looks at the requests.
  useEffect(
    () =>
      reaction(
        () => tabs.index === applying && requests.applyListRedDot,
        () => {
          if (tabs.index === applying) requests.setNeedApplyListRedDot(false);
        },
        { delay: 200 },
      ),
    [tabs, requests],
  );
  return (
    <KVPage
      title={getLocale("Meeting_member")}
      needSepLine={false}
      className={styles.lists}
      head={
        <div className={styles.head}>
          <KVTabBar controller={tabs} tabs={lists.map((list) => <ListTitle key={list.title} list={list} />)} />
          <KVSearchWidget
            className={styles.search}
            hintText={getLocale("Meeting_search_hint")}
            onChanged={setWanted}
            onSearch={emptySearch}
            onClear={() => setWanted("")}
          />
        </div>
      }
    >
      {/* Each list has its own scroller. */}
      <ScrollerContext value={null}>
        <TabPages controller={tabs} tabs={lists.map(({ title }) => getLocale(title))}>
          {lists.map((list, index) => {
            const isShown = index === tabs.index;
            return (
              (isShown || hasOpened) && (
                <Members key={list.title} list={list} isShown={isShown} wanted={isShown ? wanted : ""} />
              )
            );
          })}
        </TabPages>
      </ScrollerContext>
    </KVPage>
  );
});

function emptySearch(): void {
  KVEventBusUtils.fire(new KVSearchEventBus());
}

const ListTitle = observer(function ListTitle({ list: { title, membersOf } }: { list: List }) {
  const { dataModel } = useRoomController();
  const isNew = title === "Meeting_applying" && dataModel.requests.applyListRedDot;
  return (
    <>
      {getLocale(title)}
      <span className={isNew ? styles.isNew : undefined}>({membersOf(dataModel).length})</span>
    </>
  );
});

interface MembersProps {
  list: List;
  isShown: boolean;
  /** The text that the user searches for in the names. */
  wanted: string;
}

const Members = observer(function Members({ list: { title, membersOf }, isShown, wanted }: MembersProps) {
  const members = membersOf(useRoomController().dataModel);
  return (
    <LongList<OnlineUser>
      label={getLocale(title)}
      rows={wanted ? members.filter(({ userName }) => userName.includes(wanted)) : members}
      keyOf={({ userId }) => userId}
      draw={(member, place) => (
        <MemberRow member={member} place={place} isShown={isShown} isForRequest={title === "Meeting_applying"} />
      )}
    />
  );
});
