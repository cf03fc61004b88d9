import { KVToast } from "../../core/KVToast";
import { NetUtil } from "../../core/phone/NetUtil";
import { getLocale } from "../../core/texts/KVLocale";

/** Whether the user may change the board now. If not, tells him why. */
export function mayChange({ mayDraw }: { readonly mayDraw: boolean }): boolean {
  const refusal = !NetUtil.hasNetwork() ? "Sign_bad_network" : !mayDraw ? "Wb_no_permission" : undefined;
  if (refusal) KVToast.show(getLocale(refusal), { duration: 1 });
  return refusal === undefined;
}
