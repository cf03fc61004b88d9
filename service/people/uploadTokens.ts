import { UserGroup } from "../../protocol/catalogue";
import { tryLater } from "../../protocol/tryLater";
import { forAccounts } from "../calls/define";
import { Refusal } from "../ground/results";

/** Allows one picture to be uploaded, under the name given. */
export const uploadToken = forAccounts(UserGroup.vmtgCreateBlobixToken, ({ bucket, filename }, { service, uid }) => {
  const allowed = service.settings.buckets.includes(bucket) && /^[\w-][\w.-]{0,199}$/.test(filename);
  if (!allowed) throw new Refusal(3600001);
  if (!service.mayGetTickets.take(uid)) throw new Refusal(tryLater);
  return { token: service.tickets.upload.issue({ uid, bucket, name: filename }) };
});
