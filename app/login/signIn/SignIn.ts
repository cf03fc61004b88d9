import { makeAutoObservable } from "mobx";
import type { PortixAcctraUser } from "../../bridges/PortixAcctra";
import type { Answer } from "../../bridges/wire/answers";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { OneAtATime } from "../../core/OneAtATime";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVLoginReport, type LoginType } from "../../core/reports/KVLoginReport";
import { getLocale } from "../../core/texts/KVLocale";
import { KVLoginUtil } from "../KVLoginUtil";

interface Way {
  type: LoginType;
  /** The tab's number in reports: "1" for accounts, "2" for phone numbers. */
  page: "1" | "2";
  /** Resolves to undefined if the input is invalid. Then the user has been told. */
  call: () => Promise<Answer<PortixAcctraUser> | undefined>;
}

/** Shared by the tabs of the login page. Only one sign-in runs at a time, and each needs the user's consent. */
export class SignIn {
  isAgreed = true;
  private readonly attempt = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { name: "SignIn", deep: false });
  }

  get isBusy(): boolean {
    return this.attempt.isBusy;
  }

  agree(isAgreed: boolean): void {
    this.isAgreed = isAgreed;
  }

  /** Returns the user if the sign-in succeeded. If not, the error is shown and the input is kept. */
  run({ type, page, call }: Way): Promise<PortixAcctraUser | undefined> {
    return this.attempt.run(async () => {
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
    });
  }
}
