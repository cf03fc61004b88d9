import { type DeviceKind, devices } from "./devices";

export type PermissionKind = DeviceKind | "photos" | "storage";
export type PermissionStatus = "granted" | "denied" | "undetermined";

export const permissions = {
  /** Never asks the user. */
  async status(kind: PermissionKind): Promise<PermissionStatus> {
    if (!isDevice(kind) || devices.isOpen(kind)) return "granted";
    // Browsers give devices to secure pages only.
    if (!navigator.mediaDevices || !(await exists(kind))) return "denied";
    try {
      const { state } = await navigator.permissions.query({ name: kind as PermissionName });
      return state === "prompt" ? "undetermined" : state;
    } catch {
      // Some browsers do not tell.
      return "undetermined";
    }
  },

  /** Asks the user for all of them at once, and for each device alone if that fails. */
  async request<Kind extends PermissionKind>(kinds: readonly Kind[]): Promise<Record<Kind, PermissionStatus>> {
    const wanted = (kinds as readonly PermissionKind[]).filter(isDevice);
    const open = (some: readonly DeviceKind[]) => devices.open(some).catch(() => {});
    if (wanted.length > 0 && navigator.mediaDevices) {
      await open(wanted);
      if (wanted.length > 1) for (const kind of wanted) if (!devices.isOpen(kind)) await open([kind]);
    }
    const answers = kinds.map((kind) => [kind, !isDevice(kind) || devices.isOpen(kind) ? "granted" : "denied"]);
    return Object.fromEntries(answers) as Record<Kind, PermissionStatus>;
  },
};

function isDevice(kind: PermissionKind): kind is DeviceKind {
  return kind === "camera" || kind === "microphone";
}

async function exists(kind: DeviceKind): Promise<boolean> {
  const wanted = kind === "camera" ? "videoinput" : "audioinput";
  return (await navigator.mediaDevices.enumerateDevices()).some((device) => device.kind === wanted);
}
