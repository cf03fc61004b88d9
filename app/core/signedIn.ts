import { makeAutoObservable } from "mobx";

const nobody = { uid: "0", isAnonymous: false, areaCode: 0, companyId: "0" };

/** The signed-in user, for all layers of the app. The session updates it. */
class SignedIn {
  /** "0" when nobody is signed in. */
  uid = nobody.uid;
  /** A guest, who has no account. */
  isAnonymous = nobody.isAnonymous;
  areaCode = nobody.areaCode;
  /** "0" for a user without company. */
  companyId = nobody.companyId;

  constructor() {
    makeAutoObservable(this, {}, { name: "SignedIn", deep: false });
  }

  change(facts: Partial<typeof nobody>): void {
    Object.assign(this, facts);
  }

  clear(): void {
    this.change(nobody);
  }
}

export const signedIn = new SignedIn();
