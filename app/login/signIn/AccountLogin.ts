import { makeAutoObservable } from "mobx";
import { PortixAcctra, type PortixAcctraUser } from "../../bridges/PortixAcctra";
import { isEmail } from "../../core/isEmail";
import { accountOf, askAbout } from "../codes/accountCodes";
import type { SignIn } from "./SignIn";

/** The result code if there is no such account, or if it has another password. */
const wrongAccount = 7;

/** Signs in with a phone number or e-mail address, and a password. */
export class AccountLogin {
  account = "";
  password = "";

  constructor(private readonly signingIn: SignIn) {
    makeAutoObservable(this, {}, { name: "AccountLogin", deep: false });
  }

  get isReady(): boolean {
    return this.account !== "" && this.password !== "";
  }

  change(typed: Partial<Pick<AccountLogin, "account" | "password">>): void {
    Object.assign(this, typed);
  }

  signIn(): Promise<PortixAcctraUser | undefined> {
    const { password } = this;
    const account = this.account.trim();
    return this.signingIn.run({
      type: isEmail(account) ? "1" : "2",
      page: "1",
      call: async () => {
        const ask = (one: string) => PortixAcctra.accountLogin({ account: accountOf(one), password });
        return (await askAbout(account, wrongAccount, ask)).answer;
      },
    });
  }
}
