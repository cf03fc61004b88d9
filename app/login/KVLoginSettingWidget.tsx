import { observer } from "mobx-react-lite";
import { KVStatusButton } from "../components/buttons/KVStatusButton";
import { KVPage } from "../components/pages/KVPage";
import { ItemDetail } from "../components/rows/ItemDetail";
import { openDoor } from "../core/navigation/doors";
import { KVRouter } from "../core/navigation/KVRouter";
import { getLocale } from "../core/texts/KVLocale";

const rows = [
  { door: "feedback", title: "Sign_my_feedback", picture: "personal/me_feedback" },
  { door: "contactUs", title: "Sign_my_contact_us", picture: "personal/me_contact_us" },
] as const;

/** The settings button for users who are not signed in, with the few pages that they may need. */
export const KVSettingIconWidget = observer(function KVSettingIconWidget() {
  return (
    <KVStatusButton
      picture="base/login_setting"
      imageSize={44}
      label={getLocale("Sign_login_setting")}
      onTap={() => KVRouter.push({ draw: () => <KVLoginSettingWidget /> })}
    />
  );
});

const KVLoginSettingWidget = observer(function KVLoginSettingWidget() {
  return (
    <KVPage title={getLocale("Sign_login_setting")}>
      {rows.map(({ door, title, picture }) => (
        <ItemDetail key={door} picture={picture} title={getLocale(title)} onTap={() => openDoor(door, {})} />
      ))}
    </KVPage>
  );
});
