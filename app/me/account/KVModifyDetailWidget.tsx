import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Rescode } from "../../../protocol/generated/global_pb";
import { isNickname, longestNickname } from "../../../protocol/isNickname";
import { KVTextField } from "../../components/fields/KVTextField";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { OneAtATime } from "../../core/OneAtATime";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import styles from "./KVModifyDetailWidget.module.css";

const againstTheRules = Rescode.User_Nick_Against_Rules;

/** Changes the user's nickname. */
export const KVModifyDetailWidget = observer(function KVModifyDetailWidget({ nick }: { nick: string }) {
  const page = usePushedPage();
  const [typed, setTyped] = useState(nick);
  const [saving] = useState(() => new OneAtATime());
  const tell = (key: TextKey) => KVToast.show(getLocale(key));

  const save = () =>
    saving.run(async () => {
      if (!mayAct({ offline: "Sign_bad_network" })) return;
      if (!isNickname(typed, nick)) return tell("User_modify_none_null");
      // The profile is updated from the service's answer.
      const { rescode } = await KVUserInfoPBModel.vmtgGrpmgrSetUserInfo({ nick: typed });
      if (rescode === 0) page.remove();
      else tell(rescode === againstTheRules ? "User_nick_name_re_modify" : "User_modify_failed");
    });
  return (
    <KVPage
      title={getLocale("Sign_login_nick")}
      isWaiting={saving.isBusy}
      actions={<AppBarButton onTap={save}>{getLocale("User_save")}</AppBarButton>}
    >
      <KVTextField
        className={styles.name}
        label={getLocale("Sign_login_nick")}
        hintText={getLocale("User_input_your_nickname")}
        value={typed}
        onChanged={setTyped}
        maxLength={longestNickname}
        onOverflow={() => tell("User_nick_name_maximal_message")}
        onFieldSubmitted={save}
        inputAction="done"
        textAlign="left"
        counter="below"
        autofocus
      />
    </KVPage>
  );
});
