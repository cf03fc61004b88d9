import { makeAutoObservable } from "mobx";
import type { PortixAcctraUser } from "../../bridges/PortixAcctra";
import type { Answer } from "../../bridges/wire/answers";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVLoginReport, type LoginType } from "../../core/reports/KVLoginReport";
import { getLocale } from "../../core/texts/KVLocale";
import { KVLoginUtil } from "../KVLoginUtil";

interface Way {
  type: LoginType;
  /** The tab, as the reports number them: "1" for accounts, "2" for phone numbers. */
  page: "1" | "2";
  /** Nothing when what the user typed will not do, and he has been told. */
  call: () => Promise<Answer<PortixAcctraUser> | undefined>;
}

/** What the tabs of the login page share: one sign-in runs at a time, and each needs the user's agreement. */
export class SignIn {
  isBusy = false;
  isAgreed = true;

  constructor() {
    makeAutoObservable(this, {}, { name: "SignIn", deep: false });
  }

  agree(isAgreed: boolean): void {
    this.isAgreed = isAgreed;
  }

  /** Answers who has come in. Otherwise the user knows why not, and all that he typed still stands. */
  async run({ type, page, call }: Way): Promise<PortixAcctraUser | undefined> {
    if (this.isBusy) return undefined;
    this.setBusy(true);
    try {
      if (await KVLoginUtil.needPermission()) return undefined;
      KVAppsFlyerReporter.reportLoginClickT();
      KVLoginReport.reportLoginButtonClick(type, page);
      if (!mayAct({ offline: "Internet_is_not_work" })) return undefined;
      if (!this.isAgreed) {
        KVToast.show(getLocale("Agree_user_agreement"));
        return undefined;
      }
      const answer = await call();
      return answer && (await KVLoginUtil.finish(type, answer));
    } finally {
      this.setBusy(false);
    }
  }

  private setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
  }
}
