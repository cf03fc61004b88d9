import { makeAutoObservable } from "mobx";
import { PortixAcctra, type PortixAcctraUser } from "../../bridges/PortixAcctra";
import { isEmail } from "../../core/isEmail";
import { accountOf } from "../codes/accountCodes";
import type { SignIn } from "./SignIn";

/** The result code if there is no such account, or if it has another password. */
const wrongAccount = 7;

/** Signs in with a phone number or e-mail address, and a password. */
export class AccountLogin {
  account = "";
  password = "";

  constructor(
    private readonly signingIn: SignIn,
    /** The calling code that the other tab shows. */
    private readonly ownCode: () => string,
  ) {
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
        const answer = await PortixAcctra.accountLogin({ account: accountOf(account), password });
        // Without "+", the number was taken for a Chinese one.
        const callCode = this.ownCode();
        if (answer.code !== wrongAccount || isEmail(account) || account.startsWith("+") || callCode === "86")
          return answer;
        return PortixAcctra.accountLogin({ account: { callCode, phoneNum: account }, password });
      },
    });
  }
}
