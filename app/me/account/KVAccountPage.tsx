import { observer } from "mobx-react-lite";
import { KVPage } from "../../components/pages/KVPage";
import { Avatar } from "../../components/pictures/Avatar";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { RowGroup } from "../../components/rows/RowGroup";
import { CommonAlert } from "../../core/CommonAlert";
import { KVConfig } from "../../core/KVConfig";
import { openDoor } from "../../core/navigation/doors";
import { KVRouter } from "../../core/navigation/KVRouter";
import { loadLate } from "../../core/navigation/loadLate";
import type { Page } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { siteOrigin } from "../../platform/address";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { UserInfo } from "../../session/UserInfo";
import { UserModel } from "../../session/UserModel";
import { choosePhoto } from "./choosePhoto";
import { KVModifyDetailWidget } from "./KVModifyDetailWidget";

export function openAccount(): Page {
  if (!UserInfo.userInfo.isComplete) void KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
  return { draw: () => <KVAccountPage /> };
}

const webPages = () => import("../../components/web/KVWebView");

async function openBindPage(path: string): Promise<void> {
  (await loadLate(webPages))?.openWebPage({ isForm: true, url: `${siteOrigin()}${path}${KVConfig.languageParam()}` });
}

function askToLogOut(): void {
  CommonAlert.showAlert({
    title: getLocale("User_logout_confirm"),
    leftButtonTitle: getLocale("Cancel"),
    rightButtonTitle: getLocale("Meeting_only_exit"),
    confirm() {
      UserModel.userModelStore.logout();
      KVRouter.popToRoot();
    },
  });
}

/** The user's profile, and how he signs in. */
const KVAccountPage = observer(function KVAccountPage() {
  const { headUrl, nick, name, comId, phone, email } = UserInfo.userInfo;
  return (
    <KVPage title={getLocale("Sign_my_account")} leadingPress={KVRouter.popToRoot}>
      <RowGroup>
        <ItemDetail title={getLocale("Header_Icon")} height={90} onTap={choosePhoto}>
          <Avatar url={headUrl} size={64} />
        </ItemDetail>
        {comId !== "0" && (
          <ItemDetail title={getLocale("User_AddressBook_name")} value={name} valueColor="var(--maintButtonColor)" />
        )}
        <ItemDetail
          title={getLocale("Sign_login_nick")}
          value={nick}
          valueColor="var(--maintButtonColor)"
          onTap={() => KVRouter.push({ isForm: true, draw: () => <KVModifyDetailWidget nick={nick} /> })}
        />
      </RowGroup>
      <RowGroup>
        <BoundRow
          title={getLocale("User_phone")}
          value={phone}
          missing={getLocale("User_unbind")}
          onBind={() => openBindPage("/bind-mobile")}
        />
        <BoundRow
          title={getLocale("User_email")}
          value={email}
          missing={getLocale("User_unbind_email")}
          onBind={() => openBindPage("/bind-email")}
        />
      </RowGroup>
      <RowGroup>
        <ItemDetail title={getLocale("User_reset_pwd")} onTap={() => openDoor("modifyPassword", {})} />
        {UserModel.userModelStore.isLogined && (
          <ItemDetail
            title={getLocale("User_logout")}
            titleColor="var(--mainRedColor)"
            showArrow={false}
            onTap={askToLogOut}
          />
        )}
      </RowGroup>
    </KVPage>
  );
});

interface BoundRowProps {
  title: string;
  value: string;
  missing: string;
  onBind: () => void;
}

/** A phone number or e-mail address. Offers to add one only after the complete profile shows that it is missing. */
const BoundRow = observer(function BoundRow({ title, value, missing, onBind }: BoundRowProps) {
  if (value) return <ItemDetail title={title} value={value} valueColor="var(--maintButtonColor)" />;
  if (!UserInfo.userInfo.isComplete) return <ItemDetail title={title} value="" />;
  return <ItemDetail title={title} value={missing} onTap={onBind} />;
});
