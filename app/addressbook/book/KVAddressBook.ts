import { makeAutoObservable, reaction } from "mobx";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { signedIn } from "../../core/signedIn";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import type { KVAddressBookBean } from "./KVAddressBookModel";
import { KVAddressBookPBAPI } from "./KVAddressBookPBAPI";
import { storedBook } from "./storedBook";

const tag = "KVAddressBookPBModel";
const none = "0";

/** Why there is no book to show, as the key of the text that explains it. */
type Missing = "Sign_bad_network" | "Address_Book_Function_Use_Message";

/** The address book of the user's company: first the stored one, then the server's. */
class KVAddressBookDataModel {
  addressBookBean: KVAddressBookBean | undefined;
  /** If this and the book are both undefined, the first load is still running. */
  missing: Missing | undefined;
  /** Resolves when the stored book has been read. */
  private reading = Promise.resolve();
  private loading: Promise<void> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "KVAddressBookDataBaseModel", deep: false });
    // After a restart, the company is known before the user is signed in.
    reaction(
      () => signedIn.companyId,
      (companyId) => {
        this.show(undefined);
        this.explain(undefined);
        if (companyId !== none) this.reading = this.readStored(companyId);
      },
      { fireImmediately: true },
    );
  }

  /** Whether the user belongs to a company. Others have no address book. */
  get isBusinessUser(): boolean {
    return signedIn.companyId !== none;
  }

  /** Gets a newer version from the server, if there is one. Never rejects: after a failure the book stays unchanged. */
  loadAddressBook(): Promise<void> {
    this.loading ??= this.loadForWhoeverIsHere().finally(() => {
      this.loading = undefined;
    });
    return this.loading;
  }

  private async loadForWhoeverIsHere(): Promise<void> {
    if (this.missing === "Sign_bad_network") this.explain(undefined);
    let uid: string;
    let isAnswered: boolean;
    do {
      uid = signedIn.uid;
      isAnswered = await this.load(uid).catch((error) => {
        KVLogger.logError(`The address book is not loaded: ${error}`, tag);
        return false;
      });
      // Another user may have signed in meanwhile. Then load again.
    } while (uid !== signedIn.uid);
    await this.reading;
    // Without a signed-in user no text is needed: the next sign-in loads again.
    if (uid !== none)
      this.explain(isAnswered && !this.isBusinessUser ? "Address_Book_Function_Use_Message" : "Sign_bad_network");
  }

  /** Returns whether the server has answered for this user. */
  private async load(uid: string): Promise<boolean> {
    if (uid === none || signedIn.isAnonymous) return true;
    // A large answer would delay the heartbeats of an open meeting.
    if (meetingRoomManager.inMeeting) return !this.isBusinessUser;
    const { rescode } = await KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
    const { companyId } = signedIn;
    const isCurrent = () => uid === signedIn.uid && companyId === signedIn.companyId;
    if (rescode !== 0 || companyId === none || !isCurrent()) return rescode === 0;

    unawaited(KVUserInfoPBModel.vmtgGrpmgrGetPersonalName({ comId: companyId }), tag);
    await this.reading;
    const version = this.addressBookBean?.version ?? 0n;
    const answer = await KVAddressBookPBAPI.vmtgGrpmgrGetBookAddress(companyId, version);
    if (answer.rescode !== 0 || !isCurrent()) return false;
    const book = await KVAddressBookPBAPI.writeLocalDb(companyId, answer);
    // Signed out meanwhile: the sign-out has removed the book before it was written.
    if (!isCurrent()) await storedBook.remove();
    else if (book) this.show(book);
    return true;
  }

  private async readStored(companyId: string): Promise<void> {
    try {
      const book = await KVAddressBookPBAPI.reduce(companyId);
      if (companyId === signedIn.companyId) this.show(book);
    } catch (error) {
      KVLogger.logError(`The stored address book cannot be read: ${error}`, tag);
    }
  }

  private show(book: KVAddressBookBean | undefined): void {
    this.addressBookBean = book;
  }

  private explain(missing: Missing | undefined): void {
    this.missing = missing;
  }
}

export const KVAddressBook = new KVAddressBookDataModel();
