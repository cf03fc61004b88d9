import { makeAutoObservable, runInAction } from "mobx";
import { writtenNumber } from "../../protocol/phoneNumber";
import { unawaited } from "../core/log/KVLogger";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { signedIn } from "../core/signedIn";

const nobody = "0";
const emptyProfile = { headUrl: "", nick: "", name: "", email: "", mobile: "", comId: "0" };

/** What the device keeps until the user signs out, so that the next start shows him at once. Each key ends in his uid. */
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
  /** What his company's address book calls him. */
  name = emptyProfile.name;
  email = emptyProfile.email;
  mobile = emptyProfile.mobile;
  /** The service has told the profile since the app's start. Until then, what is empty may only be unknown. */
  isComplete = false;
  /** He has signed up, and has still to say how others are to see him. */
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

  /** His number as he can type it anywhere. */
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

  /** Turns to another user. Nothing of the one before stays, on the device neither. */
  belongTo(uid: string): void {
    if (uid === this.owner) return;
    if (this.owner !== nobody) this.change(emptyProfile);
    this.owner = uid;
    this.isComplete = false;
    this.isNew = false;
  }

  /** Turns to a user whom this device knows. */
  async restore(uid: string): Promise<void> {
    this.belongTo(uid);
    const kept = await Promise.all(
      keptFields.map(async (field) => [field, (await LocalStorage.get(keptAs[field] + uid)) ?? emptyProfile[field]]),
    );
    if (uid === this.owner) runInAction(() => Object.assign(this, Object.fromEntries(kept)));
  }

  /** The name under which he enters a meeting. */
  getScreenName(): string {
    return this.comId === "0" ? this.nick : this.name;
  }
}
