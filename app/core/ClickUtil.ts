import { KVToast } from "./KVToast";
import { NetUtil } from "./phone/NetUtil";
import { getLocale } from "./texts/KVLocale";
import type { TextKey } from "./texts/KVLocaleEn";

const lastTaps = new Map<string, number>();

export const ClickUtil = {
  /** Whether the same key was tapped less than `limitTime` milliseconds ago. Each tap restarts that time. */
  isFastClick(key: string, limitTime = 1000): boolean {
    const now = performance.now();
    const last = lastTaps.get(key) ?? Number.NEGATIVE_INFINITY;
    lastTaps.set(key, now);
    return now - last < limitTime;
  },
};

interface Conditions {
  /** For an action that needs a network: the text to show when there is none. */
  offline?: TextKey;
  /** A tap within a second of the last one with the same key is ignored. */
  key?: string;
}

/** Whether the action of a tap may run: `if (!mayAct({ offline: "Sign_bad_network", key: "join_button" })) return;` */
export function mayAct({ offline, key }: Conditions): boolean {
  if (offline && !NetUtil.hasNetwork()) {
    KVToast.show(getLocale(offline));
    return false;
  }
  return !key || !ClickUtil.isFastClick(key);
}
