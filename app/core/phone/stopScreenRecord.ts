import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { AndroidScreenRecord } from "../../bridges/sonari/AndroidScreenRecord";
import { KVLogger, unawaited } from "../log/KVLogger";

/** Ends the recording of the own screen, with whatever this phone records it. */
export function stopScreenRecord(): void {
  KVLogger.logInfo("kv_stopScreenRecord");
  unawaited(KvLocalPlugin.stopIOSScreenRecord(), "kv_stopScreenRecord");
  unawaited(AndroidScreenRecord.stopScreenRecord(), "kv_stopScreenRecord");
}
