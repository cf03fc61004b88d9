import { action, makeObservable, observable } from "mobx";
import { unawaited } from "../core/KVLogger";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { signedIn } from "../core/signedIn";

const companyKey = (uid: string | number) => `KVUserInfoCompanyKey${uid}`;
const emptyProfile = { headUrl: "", nick: "", name: "", email: "", mobile: "" };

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

  constructor() {
    makeObservable(
      this,
      {
        headUrl: observable,
        nick: observable,
        name: observable,
        email: observable,
        mobile: observable,
        change: action,
      },
      { name: "_UserInfo" },
    );
  }

  /** "0" for a user without company. */
  get comId(): string {
    return signedIn.companyId;
  }

  change(facts: Partial<typeof emptyProfile>): void {
    Object.assign(this, facts);
  }

  setComId(companyId: string): void {
    signedIn.change({ companyId });
    unawaited(LocalStorage.setInt(companyKey(signedIn.uid), Number(companyId)), "UserInfo");
  }

  clear(): void {
    this.change(emptyProfile);
    signedIn.change({ areaCode: 0 });
    this.setComId("0");
  }

  /** The name under which he enters a meeting. */
  getScreenName(): string {
    return this.comId === "0" ? this.nick : this.name;
  }

  /** The company of whoever signed in last on this device, known before he is signed in again. */
  async getLocalStorageComId(): Promise<string> {
    const uid = await LocalStorage.getInt("kLastLoginedUidKey");
    return String((uid && (await LocalStorage.getInt(companyKey(uid)))) || 0);
  }
}
