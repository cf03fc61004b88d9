import { KVToast } from "./KVToast";
import { NetUtil } from "./phone/NetUtil";
import { getLocale } from "./texts/KVLocale";
import type { TextKey } from "./texts/KVLocaleEn";

const lastTaps = new Map<string, number>();

export const ClickUtil = {
  /** Whether the same key was tapped less than `limitTime` milliseconds ago. Each tap starts that time anew. */
  isFastClick(key: string, limitTime = 1000): boolean {
    const now = performance.now();
    const last = lastTaps.get(key) ?? Number.NEGATIVE_INFINITY;
    lastTaps.set(key, now);
    return now - last < limitTime;
  },
};

interface Conditions {
  /** The action needs a network. This text says that there is none. */
  offline?: TextKey;
  /** Taps with the same key that follow within a second are dropped. */
  key?: string;
}

/** Whether what a tap asks for may run: `if (!mayAct({ offline: "Sign_bad_network", key: "join_button" })) return;` */
export function mayAct({ offline, key }: Conditions): boolean {
  if (offline && !NetUtil.hasNetwork()) {
    KVToast.show(getLocale(offline));
    return false;
  }
  return !key || !ClickUtil.isFastClick(key);
}
