import { type PermissionKind, type PermissionStatus, permissions } from "../../platform/device/permissions";
import { isIOS } from "../../platform/device/platformKind";
import { KVToast } from "../KVToast";
import { KVLogger } from "../log/KVLogger";
import { getLocale } from "../texts/KVLocale";

export const KVPermissionUtil = {
  /** Asks the user if necessary. */
  checkPermission: (kind: PermissionKind) => granted([kind]),

  /** Asks the user for both devices in one request. */
  async checkDevices(): Promise<{ camera: boolean; microphone: boolean }> {
    const kinds = ["camera", "microphone"] as const;
    const statuses = await Promise.all(kinds.map(permissions.status));
    const missing = kinds.filter((_, index) => statuses[index] !== "granted");
    const answers: Partial<Record<PermissionKind, PermissionStatus>> = await permissions.request(missing);
    KVLogger.logInfo(`checkDevices, asked for: ${JSON.stringify(answers)}`);
    const isGranted = (kind: "camera" | "microphone") => (answers[kind] ?? "granted") === "granted";
    return { camera: isGranted("camera"), microphone: isGranted("microphone") };
  },

  /** Asks for the permissions at the start. The app only needs storage to go on. */
  async checkFilePermission(): Promise<boolean> {
    if (isIOS() || (await granted(["storage", "camera", "microphone"]))) return true;
    KVToast.show(getLocale("System_get_read_permission"));
    return false;
  },
};

/** Whether the first kind is granted. If not, the user is asked for all of them at once. */
async function granted(kinds: [PermissionKind, ...PermissionKind[]]): Promise<boolean> {
  const [wanted] = kinds;
  const status = await permissions.status(wanted);
  if (status === "granted") {
    KVLogger.logInfo("FilePermission granted");
    return true;
  }
  KVLogger.logInfo(`FilePermission status:${status}`);
  const answer = await permissions.request(kinds);
  KVLogger.logInfo(`FilePermission after request status:${JSON.stringify(answer)}`);
  return answer[wanted] === "granted";
}
