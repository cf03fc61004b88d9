import { NetUtil } from "../core/phone/NetUtil";
import { KVLoginReport } from "../core/reports/KVLoginReport";
import { AppUpdate } from "../session/AppUpdate";

/** Called when the entry page opens. Checks for updates before the user signs in, as soon as there is a network. */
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
