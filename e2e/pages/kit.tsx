import { useState } from "react";
import { KVBackgroundButton } from "../../app/components/buttons/KVBackgroundButton";
import { KVImageButton } from "../../app/components/buttons/KVImageButton";
import { MainButton } from "../../app/components/buttons/MainButton";
import { RadiusGradientButton } from "../../app/components/buttons/RadiusGradientButton";
import { CustomSwitch } from "../../app/components/choices/CustomSwitch";
import { KVCheckBox } from "../../app/components/choices/KVCheckBox";
import { KVLoading } from "../../app/components/dialogs/KVLoading";
import { showMeetingDialogBottom, showMeetingSwitchAlert } from "../../app/components/dialogs/meetingDialogs";
import { OlvyDialog } from "../../app/components/dialogs/OlvyDialog";
import { CircleShapeInputView } from "../../app/components/fields/CircleShapeInputView";
import { KVTextField } from "../../app/components/fields/KVTextField";
import { KVScrollbar } from "../../app/components/lists/KVScrollbar";
import { drawPages } from "../../app/components/look/drawPages";
import { ImageOfRotation } from "../../app/components/motion/ImageOfRotation";
import { KVFade } from "../../app/components/motion/KVFade";
import { KVSlide } from "../../app/components/motion/KVSlide";
import { KVNoDataWidget } from "../../app/components/pages/KVNoDataWidget";
import { KVPage } from "../../app/components/pages/KVPage";
import { KVChangeLanguageDialog } from "../../app/components/readyDialogs/KVChangeLanguageDialog";
import { KVDialogUtils } from "../../app/components/readyDialogs/KVDialogUtils";
import { KVInputAlert } from "../../app/components/readyDialogs/KVInputAlert";
import { KVQiyeAccountDialog } from "../../app/components/readyDialogs/KVQiyeAccountDialog";
import { KVRoleChangeDialog } from "../../app/components/readyDialogs/KVRoleChangeDialog";
import { KVSyncWeixinInfoDialog } from "../../app/components/readyDialogs/KVSyncWeixinInfoDialog";
import { CommonAlert } from "../../app/core/CommonAlert";
import { KVToast } from "../../app/core/KVToast";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { getLocale } from "../../app/core/texts/KVLocale";
import { KVLocaleManager } from "../../app/core/texts/KVLocaleManager";
import { connectHost } from "../../app/platform/channels/channels";
import { landscape } from "../../app/platform/frame/orientation";
import { standInFrame } from "../../app/platform/frame/standInFrame";
import { createHost } from "../../host/createHost";
import { Baselines } from "./kit/baselines";
import { Fields } from "./kit/fields";
import { Foot } from "./kit/foot";
import { Invite } from "./kit/invite";
import { Chat, Lists } from "./kit/lists";
import { LongListPage } from "./kit/longList";
import { RoomBoxes } from "./kit/room";
import { Rows } from "./kit/rows";
import { Sheets } from "./kit/sheets";
import { Tabs } from "./kit/tabs";
import { TitledPage } from "./kit/titled";

function Forms() {
  const [name, setName] = useState("Ada");
  const [code, setCode] = useState("123");
  const [isOn, setOn] = useState(true);
  const [isCheck, setCheck] = useState(true);
  return (
    <div style={{ background: "#fff", padding: 16, display: "grid", gap: 12 }}>
      <KVTextField
        value={name}
        onChanged={setName}
        label={getLocale("Sign_login_nick")}
        hintText={getLocale("User_input_your_nickname")}
        textAlign="left"
        maxLength={15}
        onOverflow={() => KVToast.show(getLocale("User_nick_name_maximal_message"))}
        needBottomLine
      />
      <Fields />
      <CircleShapeInputView value={code} onChanged={setCode} label="Code" />
      <KVCheckBox isCheck={isCheck} onChanged={setCheck}>
        {getLocale("Sign_login_open_camera")}
      </KVCheckBox>
      <KVCheckBox isCheck={!isCheck} onChanged={() => setCheck(!isCheck)} boxSize={18}>
        {getLocale("Sign_login_mute")}
      </KVCheckBox>
      <CustomSwitch value={isOn} onChanged={setOn} label="Switch" />
      <CustomSwitch value={!isOn} onChanged={() => setOn(!isOn)} label="Other switch" />
      <KVBackgroundButton
        height={50}
        borderRadius={5}
        normalBgColor="var(--maintButtonColor)"
        highlightBgColor="#24427a80"
        disableColor="var(--mainButtonLowColor)"
        normalTitleColor="#fff"
        disabled={name === ""}
        onTap={() => KVToast.show(getLocale("Meeting_copy_success"))}
      >
        {getLocale("Sign_login")}
      </KVBackgroundButton>
      <KVBackgroundButton
        height={50}
        borderRadius={5}
        borderWidth={1.5}
        normalBorderColor="var(--maintButtonColor)"
        normalTitleColor="var(--maintButtonColor)"
        onTap={() =>
          CommonAlert.showAlert({
            title: getLocale("Room_open_mirco"),
            content: getLocale("Meeting_mic_max"),
            leftButtonTitle: getLocale("Meeting_enable"),
            rightButtonTitle: getLocale("Meeting_disable"),
          })
        }
      >
        {getLocale("Sign_login_fast_join")}
      </KVBackgroundButton>
      <RadiusGradientButton title={getLocale("Sync")} colorA="#448aff" colorB="#448aff" height={40} borderRadius={4} />
      <div style={{ display: "flex", gap: 15 }}>
        <KVImageButton
          normalImage="livingRoom/agree_mic"
          pressedImage="livingRoom/agree_mic_press"
          width={30}
          height={30}
          label="Mic"
        />
        <KVImageButton
          normalImage="livingRoom/agree_camera"
          pressedImage="livingRoom/agree_camera_press"
          width={30}
          height={30}
          label="Camera"
        />
      </div>
    </div>
  );
}

function Motion() {
  const [isShown, show] = useState(true);
  return (
    <div style={{ padding: 20, display: "grid", gap: 20 }}>
      <KVScrollbar className="box">
        {Array.from({ length: 40 }, (_, index) => (
          <p key={String(index)}>Row {index}</p>
        ))}
      </KVScrollbar>
      <MainButton onTap={() => show(!isShown)}>Move</MainButton>
      <KVFade isShown={isShown}>Fading</KVFade>
      <KVSlide isShown={isShown} start={[1, 0]}>
        Sliding
      </KVSlide>
      <ImageOfRotation name="base/login_setting" size={44} />
      <style>{".box { height: 200px; background: #fff }"}</style>
    </div>
  );
}

const pages = {
  rows: () => <Rows />,
  foot: () => <Foot />,
  room: () => <RoomBoxes />,
  motion: () => <Motion />,
  longList: () => <LongListPage />,
  titled: () => <TitledPage />,
  baselines: () => <Baselines />,
  invite: () => <Invite />,
  lists: () => <Lists />,
  chat: () => <Chat />,
  tabs: () => <Tabs />,
  sheets: () => <Sheets />,
  forms: () => <KVPage title={getLocale("Sign_my_system_setting")}>{<Forms />}</KVPage>,
  empty: () => (
    <KVPage title={getLocale("Sign_my_system_setting")} showCancel>
      <KVNoDataWidget text="Sign_no_meeting" />
    </KVPage>
  ),
};

const kit = {
  showMeetingDialogBottom,
  showMeetingSwitchAlert,
  KVChangeLanguageDialog,
  KVDialogUtils,
  KVQiyeAccountDialog,
  KVRoleChangeDialog,
  KVSyncWeixinInfoDialog,

  KVInputAlert,
  KVLocaleManager,
  GlobalStatic,
  KVToast,
  CommonAlert,
  KVLoading,
  OlvyDialog,
  getLocale,
  landscape,
  pages,
};

declare global {
  interface Window {
    kit: typeof kit;
  }
}

// The host removes the link from the page's address, so this is read first.
const facts = new URLSearchParams(location.search);
connectHost(createHost());
window.kit = kit;
const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
KVLocaleManager.localeManager.setLocale(facts.get("language") === "zh" ? "zh_CN" : "en_US");
GlobalStatic.context.push({ draw: pages[(facts.get("page") ?? "forms") as keyof typeof pages] });
drawPages(root);
