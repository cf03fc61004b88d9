import { homeCode, writtenNumber } from "../../protocol/phoneNumber";
import { provePassword } from "../accounts/provePassword";
import type { Binding, Service } from "../calls/Service";
import { type Endpoint, HttpError, readObject, sendObject } from "../http/exchange";
import { openAccount } from "../people/openAccount";
import { accountKey, isMobileNumber, isRealNumber, lacksCallingCode } from "../proofs/accountKey";
import { CodeUse } from "../proofs/Codes";
import { callerAddress } from "../proofs/callerAddress";
import { type Account, type AccountKey, changeAccount, findAccount, findAccountBy } from "../store/accounts";
import { takeUpEntries } from "../store/companyBook";
import { bindSocial } from "../store/socialAccounts";

/** The reason for a refusal, which the page shows to the user. */
type Reason =
  | "expired"
  | "has_one"
  | "account_wrong"
  | "taken"
  | "code_wrong"
  | "code_expired"
  | "consent_wrong"
  | "consent_expired"
  | "later";

class Refused extends Error {
  constructor(readonly reason: Reason) {
    super(reason);
  }
}

/** A request from a bind page. */
interface Asked {
  fields: Record<string, string>;
  service: Service;
  address: string;
}

/** The three steps of the bind pages: say who you are, get a code, save. */
const steps: Record<string, (asked: Asked) => object | Promise<object>> = {
  start({ fields: { uid = "", ticket = "", kind }, service: { store, tickets } }) {
    const social = uid ? undefined : tickets.social.use(ticket);
    if (social) return { binding: tickets.binding.issue({ social, kind: "mobile" }) };
    const account = uid && tickets.login.use(ticket) === uid ? findAccount(store, uid) : undefined;
    if (!account || (kind !== "mobile" && kind !== "email")) throw new Refused("expired");
    if (account[kind]) throw new Refused("has_one");
    return {
      binding: tickets.binding.issue({ uid, kind }),
      known: writtenNumber(account.uac, account.mobile) || account.email,
    };
  },

  code(asked) {
    const { key, owner } = readBinding(asked);
    // The limit of codes comes first: otherwise a script could find out which numbers have an account.
    sendCode(asked, key, CodeUse.binding);
    if (!owner) return {};
    refuseTaken(asked, key);
    sendCode(asked, knownKey(owner), CodeUse.consent);
    return {};
  },

  async finish(asked) {
    const { fields, service } = asked;
    const { owner } = readBinding(asked);
    if (owner) await checkConsent(asked, owner);
    // Checked again, since much may have changed during the password check.
    const { binding, key } = readBinding(asked);
    checkCode(asked, key, CodeUse.binding, fields.code);
    if (owner) refuseTaken(asked, key);
    service.codes.spend(key, CodeUse.binding);
    service.tickets.binding.use(fields.binding ?? "");
    if ("social" in binding) return signInSocial(binding.social, key, service);
    if (owner) service.codes.spend(knownKey(owner), CodeUse.consent);
    changeAccount(service.store, binding.uid, key);
    takeUpEntries(service.store, binding.uid);
    return {};
  },
};

/** What the page binds, and the account that gets it. The account's present number or address is never replaced. */
function readBinding({ fields, service: { store, tickets } }: Asked): {
  binding: Binding;
  key: AccountKey;
  owner: Account | undefined;
} {
  const binding = tickets.binding.look(fields.binding ?? "");
  if (!binding) throw new Refused("expired");
  const { account = "" } = fields;
  const key = accountKey(account);
  if (!key || !(binding.kind in key)) throw new Refused("account_wrong");
  if ("uac" in key && (lacksCallingCode(account) || !getsTexts(key))) throw new Refused("account_wrong");
  if ("social" in binding) return { binding, key, owner: undefined };
  const owner = findAccount(store, binding.uid);
  if (!owner) throw new Refused("expired");
  if (owner[binding.kind]) throw new Refused("has_one");
  return { binding, key, owner };
}

/** Without its calling code, a number from elsewhere is often that of a Chinese landline, which gets no code. */
function getsTexts(key: { uac: number; mobile: string }): boolean {
  return key.uac === homeCode ? isMobileNumber(key) : isRealNumber(key);
}

function refuseTaken({ service }: Asked, key: AccountKey): void {
  if (findAccountBy(service.store, key)) throw new Refused("taken");
}

/** The number or address that the account has already. */
function knownKey({ uac, mobile, email }: Account): AccountKey {
  return mobile ? { uac, mobile } : { email };
}

/** A signed-in phone may be borrowed. Only the owner knows the password, or gets a code at the account's number. */
async function checkConsent(asked: Asked, owner: Account): Promise<void> {
  const { fields, service, address } = asked;
  const given = fields.consent ?? "";
  if (/^\d{6}$/.test(given)) checkCode(asked, knownKey(owner), CodeUse.consent, given);
  else {
    const outcome = await provePassword(service, knownKey(owner), given, address);
    if (outcome === "too soon") throw new Refused("later");
    if (outcome === "wrong") throw new Refused("consent_wrong");
  }
}

function sendCode({ service, address }: Asked, key: AccountKey, use: CodeUse): void {
  if (service.codes.send(key, use, address) === "too soon") throw new Refused("later");
}

function checkCode({ service, address }: Asked, key: AccountKey, use: CodeUse, code = ""): void {
  const outcome = service.codes.check(key, use, code, address);
  if (outcome === "too soon") throw new Refused("later");
  if (outcome !== "right") throw new Refused(`${use === CodeUse.consent ? "consent" : "code"}_${outcome}`);
}

/** Connects the social account to the account with this number, or to a new one. */
function signInSocial(social: string, key: AccountKey, { store, tickets, settings }: Service): object {
  const known = findAccountBy(store, key);
  const { uid } = known ?? openAccount(store, key);
  bindSocial(store, social, uid);
  // A made-up profile, in place of the one that a social platform would send.
  const thirdData = { nickname: "Sam Example", avatar: `${settings.siteOrigin}/socialPicture.svg` };
  return { uid, user_status: known ? "1" : "0", thirdData, credit: tickets.credit.issue(uid) };
}

export const bindEndpoints = (service: Service): Record<string, Endpoint> =>
  Object.fromEntries(
    Object.entries(steps).map(([name, step]) => [
      `POST /bind/${name}`,
      async (request, response) => {
        const fields = await readObject(request);
        if (Object.values(fields).some((value) => typeof value !== "string")) throw new HttpError(400, "not all texts");
        const address = callerAddress(request, service.settings);
        try {
          sendObject(response, await step({ fields: fields as Record<string, string>, service, address }));
        } catch (error) {
          if (!(error instanceof Refused)) throw error;
          sendObject(response, { error: error.reason });
        }
      },
    ]),
  );
