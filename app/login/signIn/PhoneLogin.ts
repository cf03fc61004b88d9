import { makeAutoObservable } from "mobx";
import { buildFacts } from "../../../protocol/build";
import { tryLater } from "../../../protocol/tryLater";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { PortixAcctra, type PortixAcctraUser } from "../../bridges/PortixAcctra";
import type { Answer } from "../../bridges/wire/answers";
import { mayAct } from "../../core/ClickUtil";
import type { KVCountryModel } from "../../core/countries/KVCountryManager";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { OneAtATime } from "../../core/OneAtATime";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { PlatformError } from "../../platform/channels/Host";
import { within } from "../../platform/within";
import { Countdown } from "../codes/Countdown";
import { countryKey, userCountry } from "../codes/userCountry";
import { KVLoginUtil } from "../KVLoginUtil";
import type { SignIn } from "./SignIn";

type Country = Pick<KVCountryModel, "countryCode" | "phoneCode">;

/** The result code if the last code was sent so recently that the service sends no other. */
const alreadySent = -99;

/** In milliseconds. After that, the user is told that no code was sent. */
const patience = 15_000;

/** Signs in with a phone number and the code that is sent to it. */
export class PhoneLogin {
  phone = "";
  code = "";
  country: Country = { countryCode: "CN", phoneCode: "+86" };
  readonly countdown = new Countdown();
  private readonly asking = new OneAtATime();
  private isGone = false;
  private readonly countryFound: Promise<void>;

  constructor(private readonly signingIn: SignIn) {
    makeAutoObservable(this, {}, { name: "PhoneLogin", deep: false });
    this.countryFound = this.findCountry();
    unawaited(this.countryFound, "PhoneLogin");
  }

  get isReady(): boolean {
    return this.phone !== "" && this.code !== "";
  }

  get mayAsk(): boolean {
    return !this.asking.isBusy && this.countdown.left === 0;
  }

  change(typed: Partial<Pick<PhoneLogin, "phone" | "code" | "country">>): void {
    Object.assign(this, typed);
  }

  /** Also stored as the default for the next sign-in. */
  chooseCountry(country: Country): void {
    this.change({ country });
    unawaited(LocalStorage.set(countryKey, country.countryCode), "PhoneLogin");
  }

  dispose(): void {
    this.isGone = true;
    this.countdown.stop();
  }

  /** Returns whether a code has been sent. */
  async getCode(): Promise<boolean> {
    if (!this.mayAsk) return false;
    const isSent = await this.asking.run(async () => {
      if (await KVLoginUtil.needPermission()) return false;
      if (!mayAct({ offline: "Internet_is_not_work" })) return false;
      const answer = await KVToast.whileWaiting(within(patience, this.sendCode()).catch(toNoAnswer));
      if (this.isGone || !answer) return false;
      const { success, code } = answer;
      if (success) this.countdown.start();
      // At the bottom, so that the fields stay visible while the user types.
      KVToast.show(getLocale(toldAfter(code)), { gravity: 0 });
      return success || code === alreadySent;
    });
    return isSent ?? false;
  }

  signIn(): Promise<PortixAcctraUser | undefined> {
    return this.signingIn.run({
      type: "2",
      page: "2",
      call: async () => {
        if (!(await this.hasValidPhone())) return undefined;
        const { callingCode, phone: phoneNum, code: verificationCode } = this;
        return PortixAcctra.smsLogin({ callingCode, phoneNum, verificationCode });
      },
    });
  }

  /** Returns undefined if the phone number is invalid. Then the user has been told. */
  private async sendCode(): Promise<Answer | undefined> {
    if (!(await this.hasValidPhone())) return undefined;
    const { callingCode, phone: phoneNum } = this;
    const answer = await PortixAcctra.getSms({ callingCode, phoneNum });
    KVLogger.logInfo(`onSmsFinish, success + ${answer.success} , msg : ${answer.message}`, "TLogin");
    return answer;
  }

  private get callingCode(): string {
    return this.country.phoneCode.slice(1);
  }

  private async findCountry(): Promise<void> {
    const before = this.country;
    const found = await userCountry();
    // The user may have chosen a country meanwhile.
    if (found && this.country === before) this.change({ country: found });
  }

  private async hasValidPhone(): Promise<boolean> {
    // Wait for the user's country: in the default one, the same number may be a stranger's.
    await this.countryFound.catch(() => {});
    const { phone, country } = this;
    const isValid = isTestNumber(phone) || (await isPhoneNumber(phone, country.countryCode));
    if (!isValid) KVToast.show(getLocale("Input_actual_phone_number"));
    return isValid;
  }
}

function toNoAnswer(error: unknown): Answer {
  if (!(error instanceof PlatformError)) throw error;
  return { success: false, code: -1, message: error.message };
}

function toldAfter(code: number): TextKey {
  if (code === 0) return "Sms_success_to_send_your_phone";
  if (code === -1) return "Internet_is_not_work";
  if (code === tryLater) return "Server_Try_Later";
  return code === alreadySent ? "Sms_send_loading" : "Sms_fail_to_send";
}

/** If the check cannot be loaded, only the service checks the number. */
function isPhoneNumber(phoneNumber: string, countryCode: string): Promise<boolean> {
  return KvLocalPlugin.isValidPhoneNumber({ phoneNumber, countryCode }).catch(() => true);
}

/** Some installations have phone numbers for tests, which are not valid ones. */
function isTestNumber(phone: string): boolean {
  const { testNumberPrefix = "" } = buildFacts;
  return /^\d{8}$/.test(testNumberPrefix) && phone.startsWith(testNumberPrefix);
}
