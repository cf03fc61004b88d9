import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { AndroidScreenRecord } from "../../bridges/sonari/AndroidScreenRecord";
import { KVLogger, unawaited } from "../log/KVLogger";

/** Stops recording this phone's screen, on iOS and Android. */
export function stopScreenRecord(): void {
  KVLogger.logInfo("kv_stopScreenRecord");
  unawaited(KvLocalPlugin.stopIOSScreenRecord(), "kv_stopScreenRecord");
  unawaited(AndroidScreenRecord.stopScreenRecord(), "kv_stopScreenRecord");
}
