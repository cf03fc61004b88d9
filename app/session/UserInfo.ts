import { makeAutoObservable, runInAction } from "mobx";
import { writtenNumber } from "../../protocol/phoneNumber";
import { unawaited } from "../core/log/KVLogger";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { signedIn } from "../core/signedIn";

const nobody = "0";
const emptyProfile = { headUrl: "", nick: "", name: "", email: "", mobile: "", comId: "0" };

/** Stored on the device until the user signs out, so that the next start shows it at once. Keys end with his uid. */
const keptAs = {
  headUrl: "KVUserInfoHeadUrlKey",
  nick: "KVUserInfoNickKey",
  name: "KVUserInfoNameKey",
  email: "KVUserInfoEmailKey",
  comId: "KVUserInfoCompanyKey",
};
const keptFields = Object.keys(keptAs) as (keyof typeof keptAs)[];

/** The profile of the signed-in user. */
export class UserInfo {
  static readonly userInfo = new UserInfo();

  /** The address of his picture. */
  headUrl = emptyProfile.headUrl;
  nick = emptyProfile.nick;
  /** His name in the company's address book. */
  name = emptyProfile.name;
  email = emptyProfile.email;
  mobile = emptyProfile.mobile;
  /** The service has sent the profile since the start. Until then, empty fields may just be unknown. */
  isComplete = false;
  /** He has just signed up and must still choose his name. */
  isNew = false;
  private owner = nobody;

  constructor() {
    makeAutoObservable(this, {}, { name: "_UserInfo", deep: false });
  }

  /** "0" for a user without company. */
  get comId(): string {
    return signedIn.companyId;
  }

  set comId(companyId: string) {
    signedIn.change({ companyId });
  }

  /** His phone number, in a form that he can type in any country. */
  get phone(): string {
    return writtenNumber(signedIn.areaCode, this.mobile);
  }

  change(facts: Partial<typeof emptyProfile>): void {
    Object.assign(this, facts);
    for (const field of keptFields) {
      if (field in facts) unawaited(LocalStorage.set(keptAs[field] + this.owner, this[field]), "UserInfo");
    }
  }

  complete(): void {
    this.isComplete = true;
  }

  /** Switches to another user, and deletes the last one's data, on the device too. */
  belongTo(uid: string): void {
    if (uid === this.owner) return;
    if (this.owner !== nobody) this.change(emptyProfile);
    this.owner = uid;
    this.isComplete = false;
    this.isNew = false;
  }

  /** Switches to a user whose profile is stored on this device. */
  async restore(uid: string): Promise<void> {
    this.belongTo(uid);
    const kept = await Promise.all(
      keptFields.map(async (field) => [field, (await LocalStorage.get(keptAs[field] + uid)) ?? emptyProfile[field]]),
    );
    if (uid === this.owner) runInAction(() => Object.assign(this, Object.fromEntries(kept)));
  }

  /** His name in meetings. */
  getScreenName(): string {
    return this.comId === "0" ? this.nick : this.name;
  }
}
