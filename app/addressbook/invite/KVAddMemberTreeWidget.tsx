/*
 * Lets the user pick colleagues, either in the tree of departments or among the results of a
 * search. MemberTree takes the search text and supplies the rows of both lists, while the invite
 * model holds the selection. Since the selection is already in the model, confirming only closes
 * the page, whereas cancelling clears it first.
 */
import { observer } from "mobx-react-lite";
import { MainButton } from "../../components/buttons/MainButton";
import { KVSearchWidget } from "../../components/fields/KVSearchWidget";
import { LongList } from "../../components/lists/long/LongList";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import { KVEventBusUtils, KVSearchEventBus } from "../../core/events/KVEventBusUtils";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { frame } from "../../platform/frame/frame";
import { GroupRow, MemberRow } from "./choiceRows";
import styles from "./invite.module.css";
import type { KVAddressBookInviteModel } from "./KVAddressBookInviteModel";
import { MemberTree, type TreeRow } from "./MemberTree";

/** The picker: the company's departments and people, each with a checkbox. */
export function openMemberTree(model: KVAddressBookInviteModel): Page {
  // Created once for each opened page and outside draw, so that drawing again keeps the search,
  // while the next opening starts afresh.
  const tree = new MemberTree();
  return { draw: () => <KVAddMemberTreeWidget model={model} tree={tree} /> };
}

const KVAddMemberTreeWidget = observer(({ model, tree }: { model: KVAddressBookInviteModel; tree: MemberTree }) => {
  const page = usePushedPage();
  const close = () => page.remove();
  // Decides where the confirm button goes, into the bar if true and else to the foot, so there is
  // one at a time. The two show different counts.
  const { isOnSide } = frame;
  // A search without results shows a message, and an empty search text shows the tree. The lists
  // have different keys, so React builds a new one on the change instead of reusing the other's
  // state.
  return (
    <KVPage
      title={getLocale("Address_Book_Add_Members")}
      showCancel
      leadingPress={() => {
        model.clear();
        close();
      }}
      actions={
        isOnSide && (
          <AppBarButton
            onTap={close}
          >{`${getLocale("Common_sure")} (${model.selectedMemberList.length})`}</AppBarButton>
        )
      }
      head={
        <div className={styles.search}>
          <KVSearchWidget
            hintText={getLocale("Address_Book_Search_Member")}
            maxLength={20}
            onChanged={(text) => tree.search(text)}
            onFieldSubmitted={(text) => tree.search(text)}
            onClear={() => tree.search("")}
            onSearch={() => KVEventBusUtils.fire(new KVSearchEventBus())}
          />
        </div>
      }
      foot={
        !isOnSide && (
          <div className={styles.foot}>
            <MainButton onTap={close}>{`${getLocale("Invite_add")}（${model.newSelectCount}）`}</MainButton>
          </div>
        )
      }
    >
      {tree.text && tree.found.length === 0 ? (
        <p role="status" className={styles.nobody}>
          {getLocale("User_not_found")}
        </p>
      ) : tree.text ? (
        <LongList
          key="found"
          rows={tree.found}
          keyOf={({ id }) => id}
          draw={({ member, label }) => <MemberRow model={model} member={member} label={label} />}
        />
      ) : (
        <LongList
          key="tree"
          rows={tree.rows}
          keyOf={({ id }) => id}
          draw={(row) => <Row row={row} model={model} tree={tree} />}
        />
      )}
    </KVPage>
  );
});

/**
 * A row with a member field is a person, else a department. Search results do not come through
 * here: they pass a label to MemberRow, which the tree leaves out.
 */
function Row({ row, model, tree }: { row: TreeRow; model: KVAddressBookInviteModel; tree: MemberTree }) {
  return (
    <div className={row.isIndented ? styles.indented : undefined}>
      {"member" in row ? (
        <MemberRow model={model} member={row.member} />
      ) : (
        <GroupRow {...row} model={model} tree={tree} />
      )}
    </div>
  );
}
