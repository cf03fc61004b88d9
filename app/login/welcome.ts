import { NetUtil } from "../core/phone/NetUtil";
import { KVLoginReport } from "../core/reports/KVLoginReport";
import { AppUpdate } from "../session/AppUpdate";

/** The entry page comes up. Whoever has an old version hears of the new one before he signs in, or once he has a network. */
export function welcome(): void {
  void KVLoginReport.reportNewLoginPageShown();
  if (NetUtil.hasNetwork()) {
    void AppUpdate.checkUpdate(0);
    return;
  }
  const stop = NetUtil.listenNetworkStatus(() => {
    stop();
    void AppUpdate.checkUpdate(0);
  });
}
