import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import { KVBackgroundButton } from "../../app/components/buttons/KVBackgroundButton";
import { KVImageButton } from "../../app/components/buttons/KVImageButton";
import { RadiusGradientButton } from "../../app/components/buttons/RadiusGradientButton";
import { KVLoading } from "../../app/components/dialogs/KVLoading";
import { OlvyDialog } from "../../app/components/dialogs/OlvyDialog";
import { CircleShapeInputView } from "../../app/components/fields/CircleShapeInputView";
import { CustomSwitch } from "../../app/components/fields/CustomSwitch";
import { KVCheckBox } from "../../app/components/fields/KVCheckBox";
import { KVTextField } from "../../app/components/fields/KVTextField";
import { AppLook } from "../../app/components/look/AppLook";
import { KVNoDataWidget } from "../../app/components/pages/KVNoDataWidget";
import { KVPage } from "../../app/components/pages/KVPage";
import { CommonAlert } from "../../app/core/CommonAlert";
import { KVToast } from "../../app/core/KVToast";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { PageStackView } from "../../app/core/navigation/PageStackView";
import { getLocale } from "../../app/core/texts/KVLocale";
import { KVLocaleManager } from "../../app/core/texts/KVLocaleManager";
import { standInFrame } from "../../app/platform/frame/standInFrame";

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

const pages = {
  forms: () => <KVPage title={getLocale("Sign_my_system_setting")}>{<Forms />}</KVPage>,
  empty: () => (
    <KVPage title={getLocale("Sign_my_system_setting")} showCancel>
      <KVNoDataWidget text="Sign_no_meeting" />
    </KVPage>
  ),
};

const kit = { KVLocaleManager, GlobalStatic, KVToast, CommonAlert, KVLoading, OlvyDialog, getLocale, pages };

declare global {
  interface Window {
    kit: typeof kit;
  }
}

window.kit = kit;
const root = document.getElementById("app") as HTMLElement;
standInFrame(root);
const facts = new URLSearchParams(location.search);
KVLocaleManager.localeManager.setLocale(facts.get("language") === "zh" ? "zh_CN" : "en_US");
GlobalStatic.context.push({ draw: pages[(facts.get("page") ?? "forms") as keyof typeof pages] });
createRoot(root).render(
  <StrictMode>
    <AppLook>
      <PageStackView stack={GlobalStatic.context} />
    </AppLook>
  </StrictMode>,
);
