/*
 * Draws room boxes with their action items in several shapes: bare items without a title, a single
 * item, and a full set of member actions under each of the difficult names. The same set appears
 * once more at the end, outside a box and at full width. Most items merely show a toast; the
 * camera item in the first box instead toggles the state that dims the whiteboard item.
 */
import { useState } from "react";
import { KVToast } from "../../../app/core/KVToast";
import { getLocale } from "../../../app/core/texts/KVLocale";
import { ActionItem, ActionItems } from "../../../app/room/controls/ActionItem";
import { RoomBox } from "../../../app/room/controls/RoomBox";
import { names } from "./names";

export function RoomBoxes() {
  // False at first, so the whiteboard item starts dimmed. It keeps its handler in both states, and
  // the prop affects nothing else here.
  const [isSharing, setSharing] = useState(false);
  const tell = () => KVToast.show(getLocale("Not_operation_under_speaker"));
  // One element serves all the name boxes and the last block. That works because a React element
  // is only a description, and each place where it is used mounts its own items. Seven items in
  // four columns leave the second row one short.
  const memberItems = (
    <ActionItems columns={4}>
      <ActionItem icon="meetting/meeting_remove_user_icon" text={getLocale("Meeting_remove")} onSelect={tell} />
      <ActionItem icon="meetting/meeting_set_host_icon" text={getLocale("Meeting_set_host")} onSelect={tell} />
      <ActionItem icon="livingRoom/authButtons/auth_icon_chat" text={getLocale("Meet_Action_Chat")} onSelect={tell} />
      <ActionItem
        icon="livingRoom/actionButtons/action_cancel_all_screen_icon"
        text={getLocale("Meeting_cancel_all_screen")}
        onSelect={tell}
      />
      <ActionItem
        icon="livingRoom/actionButtons/action_camera_ban"
        text={getLocale("Meet_Action_CloseCamera")}
        onSelect={tell}
      />
      <ActionItem
        icon="livingRoom/actionButtons/action_mic_ban"
        text={getLocale("Meet_Action_CloseMic")}
        onSelect={tell}
      />
      <ActionItem
        icon="livingRoom/authButtons/auth_icon_share"
        text={getLocale("Meeting_allow_share_to_every_one")}
        onSelect={tell}
      />
    </ActionItems>
  );
  // The names double as React keys, so they have to differ from one another; one of them may be
  // empty, and its box then gets an empty title. The outer block scrolls by itself, since the
  // boxes together can be taller than the page.
  return (
    <div style={{ height: "100%", padding: 10, overflow: "auto" }}>
      <RoomBox>
        <ActionItems columns={3}>
          <ActionItem
            isBare
            icon="livingRoom/tabbar_item_camera_close"
            text={getLocale("All_camera_off")}
            onSelect={() => setSharing(!isSharing)}
          />
          <ActionItem
            isBare
            icon="livingRoom/tabbar_item_microphone_on"
            text={getLocale("All_micro_on")}
            onSelect={tell}
          />
          <ActionItem
            isBare
            isDimmed={!isSharing}
            icon="livingRoom/ic_whiteboard_mode"
            text={getLocale("Wb_open")}
            onSelect={tell}
          />
        </ActionItems>
      </RoomBox>
      <RoomBox title={getLocale("Sign_tab_me")}>
        <ActionItems columns={4}>
          <ActionItem
            icon="livingRoom/actionButtons/action_all_screen_icon"
            text={getLocale("Meeting_all_screen")}
            onSelect={tell}
          />
        </ActionItems>
      </RoomBox>
      {names.map((name) => (
        <RoomBox key={name} title={name} width={450}>
          {memberItems}
        </RoomBox>
      ))}
      <div style={{ width: "100%", background: "#fff" }}>{memberItems}</div>
    </div>
  );
}
