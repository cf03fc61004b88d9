import type { Service } from "../calls/Service";
import { type Endpoint, HttpError, readObject, sendObject } from "../http/exchange";
import { openAccount, takeUpEntries } from "../people/companyEntries";
import { accountKey } from "../proofs/accountKey";
import { CodeUse } from "../proofs/Codes";
import { type AccountKey, changeAccount, findAccountBy } from "../store/accounts";
import { bindSocial } from "../store/socialAccounts";

/** What the page says to its user. */
type Reason = "expired" | "account_wrong" | "taken" | "code_wrong" | "code_expired";

class Refused extends Error {
  constructor(readonly reason: Reason) {
    super(reason);
  }
}

type Step = (fields: Record<string, string>, service: Service) => object;

/** The three steps of the bind pages: say who you are, get a code, save. */
const steps: Record<string, Step> = {
  start({ uid = "", ticket = "" }, { tickets }) {
    const social = uid ? undefined : tickets.social.use(ticket);
    const known = uid && tickets.login.use(ticket) === uid;
    if (!known && !social) throw new Refused("expired");
    return { binding: tickets.binding.issue(social ? { social } : { uid }) };
  },

  code(fields, service) {
    const { key } = readBinding(fields, service);
    if (service.codes.send(key, CodeUse.binding) === "impossible") throw new HttpError(503, "too many codes");
    return {};
  },

  finish(fields, service) {
    const { binding, key } = readBinding(fields, service);
    const outcome = service.codes.check(key, CodeUse.binding, fields.code ?? "");
    if (outcome !== "right") throw new Refused(`code_${outcome}`);
    service.codes.spend(key, CodeUse.binding);
    service.tickets.binding.use(fields.binding ?? "");
    if ("social" in binding) return signInSocial(binding.social, key, service);
    changeAccount(service.store, binding.uid, key);
    takeUpEntries(service.store, binding.uid);
    return {};
  },
};

function readBinding(fields: Record<string, string>, { store, tickets }: Service) {
  const binding = tickets.binding.look(fields.binding ?? "");
  if (!binding) throw new Refused("expired");
  const written = (fields.account ?? "").replaceAll(/[\s()-]/g, "").replace(/^\+/, "00");
  const key = accountKey(written);
  if (!key) throw new Refused("account_wrong");
  const owner = findAccountBy(store, key);
  if (owner && "uid" in binding && owner.uid !== binding.uid) throw new Refused("taken");
  return { binding, key };
}

/** The number's account, or a new one, is what the social account signs in to from now on. */
function signInSocial(social: string, key: AccountKey, { store, tickets }: Service): object {
  const known = findAccountBy(store, key);
  const { uid, nick, images } = known ?? openAccount(store, key);
  bindSocial(store, social, uid);
  const thirdData = { nickname: nick, avatar: images };
  return { uid, user_status: known ? "1" : "0", thirdData, credit: tickets.credit.issue(uid) };
}

export const bindEndpoints = (service: Service): Record<string, Endpoint> =>
  Object.fromEntries(
    Object.entries(steps).map(([name, step]) => [
      `POST /bind/${name}`,
      async (request, response) => {
        const fields = await readObject(request);
        if (Object.values(fields).some((value) => typeof value !== "string")) throw new HttpError(400, "not all texts");
        try {
          sendObject(response, step(fields as Record<string, string>, service));
        } catch (error) {
          if (!(error instanceof Refused)) throw error;
          sendObject(response, { error: error.reason });
        }
      },
    ]),
  );
