import { isValidPassword } from "../../protocol/isValidPassword";
import { tryLater } from "../../protocol/tryLater";
import type { Value, ValueMap } from "../../protocol/values";
import { type Methods, textOf } from "../calls/Method";
import type { Caller } from "../calls/Service";
import { openAccount } from "../people/openAccount";
import { accountKey, emailKey, isHomeNumber, phoneKey } from "../proofs/accountKey";
import { CodeUse } from "../proofs/Codes";
import { hashPassword } from "../proofs/passwords";
import { type AccountKey, changeAccount, findAccountBy } from "../store/accounts";
import { endSignIns } from "./session";

const done: ValueMap = { success: true, code: 0, message: "", data: null };
const refused = (code: number, message: string): ValueMap => ({ success: false, code, message, data: null });
const cannotSend = refused(1, "The code cannot be sent");
const unknownAccount = refused(4, "This account does not exist");
const tooOften = "Too many tries";
const badPassword = refused(7, "A password has 8 to 20 letters and digits, with both kinds");

/** Codes that prove a phone or an e-mail address, and the passwords that are set with them. */
export const codeMethods: Methods = {
  getSmsWithParameters({ callingCode, phoneNum }, { service: { codes }, connection }) {
    const key = phoneKey(textOf(callingCode), textOf(phoneNum));
    if (!key) return { code: 1, error: "No code can be sent to this number" };
    const outcome = codes.send(key, CodeUse.signIn, connection.address);
    if (outcome === "under way") return { code: -99, error: "A code has just been sent" };
    return outcome === "sent" ? { code: 0 } : { code: tryLater, error: tooOften };
  },

  getSmsWithBusiType({ callingCode, phoneNum, useType }, caller) {
    const key = phoneKey(textOf(callingCode), textOf(phoneNum));
    if (!key) return unknownAccount;
    // The app checks codes for passwords with the home calling code, so a code for another country would never match.
    const reaches = useType === CodeUse.signIn || isHomeNumber(textOf(callingCode), textOf(phoneNum));
    return reaches ? sendCode(caller, key, useType) : cannotSend;
  },

  getEmailVerifyCode: ({ email, useType }, caller) => sendCode(caller, emailKey(textOf(email)), useType),

  verifySmsCode: ({ callingCode, phoneNum, verifyCode, useType }, caller) =>
    checkCode(caller, phoneKey(textOf(callingCode), textOf(phoneNum)), useType, verifyCode) ?? done,

  verifyEmailCode: ({ email, verifyCode, useType }, caller) =>
    checkCode(caller, emailKey(textOf(email)), useType, verifyCode) ?? done,

  async registerAccount({ account, password, verifyCode }, caller) {
    const { codes, store } = caller.service;
    const key = accountKey(textOf(account));
    const wrongCode = checkCode(caller, key, CodeUse.changePassword, verifyCode);
    if (!key || wrongCode) return wrongCode ?? unknownAccount;
    if (!isValidPassword(textOf(password))) return badPassword;
    const hash = await hashPassword(textOf(password));
    if (findAccountBy(store, key)) return refused(5, "This account exists already");
    codes.spend(key, CodeUse.changePassword);
    openAccount(store, { ...key, password: hash });
    return done;
  },

  async modifyPasswordWithAccount({ account, password, verifyCode }, caller) {
    const { codes, store } = caller.service;
    const key = accountKey(textOf(account));
    const uses = [CodeUse.findPassword, CodeUse.changePassword];
    const answers = uses.map((use) => checkCode(caller, key, use, verifyCode));
    const proven = uses[answers.indexOf(undefined)];
    if (!proven) return answers.find((answer) => answer?.code === 56) ?? (answers[0] as ValueMap);
    // Only with a right code: otherwise a script could find out which numbers have an account.
    const found = key && findAccountBy(store, key);
    if (!found) return unknownAccount;
    if (!isValidPassword(textOf(password))) return badPassword;
    // Before the slow hashing, so that the code cannot be used twice.
    codes.spend(key, proven);
    changeAccount(store, found.uid, { password: await hashPassword(textOf(password)) });
    endSignIns(caller.service, found.uid, 101, { connection: caller.connection });
    return done;
  },
};

function readUse(useType: Value | undefined): CodeUse | undefined {
  return [CodeUse.signIn, CodeUse.changePassword, CodeUse.findPassword].find((use) => use === useType);
}

function sendCode({ service, connection }: Caller, key: AccountKey | undefined, useType: Value | undefined): ValueMap {
  const use = readUse(useType);
  if (!key || !use) return cannotSend;
  if (use === CodeUse.findPassword) {
    // Unknown accounts count as wrong tries: otherwise a script could find out which numbers have one.
    const { allAccounts } = service.wrongTries;
    if (!allAccounts.hasLeft(connection.address)) return refused(tryLater, tooOften);
    if (!findAccountBy(service.store, key)) {
      allAccounts.count(connection.address);
      return unknownAccount;
    }
  }
  return service.codes.send(key, use, connection.address) === "too soon" ? refused(tryLater, tooOften) : done;
}

/** Returns the refusal, or `undefined` if the code is right. The code stays valid. */
function checkCode(
  { service, connection }: Caller,
  key: AccountKey | undefined,
  useType: Value | undefined,
  code: Value | undefined,
): ValueMap | undefined {
  const use = readUse(useType);
  const outcome = key && use ? service.codes.check(key, use, textOf(code), connection.address) : "wrong";
  if (outcome === "right") return undefined;
  if (outcome === "too soon") return refused(tryLater, tooOften);
  return outcome === "expired" ? refused(56, "The code has expired") : refused(54, "Wrong code");
}
