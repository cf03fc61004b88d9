import { beforeEach, expect, test, vi } from "vitest";
import { type PermissionKind, type PermissionStatus, permissions } from "../../platform/device/permissions";
import { KVToast } from "../KVToast";
import { KVPermissionUtil } from "./KVPermissionUtil";

const asked = vi.spyOn(permissions, "request");
const toast = vi.spyOn(KVToast, "show");

/** The user has not been asked yet, and will grant only these permissions. */
function userGrants(...grants: PermissionKind[]): void {
  vi.spyOn(permissions, "status").mockResolvedValue("undetermined");
  asked.mockImplementation(async (kinds) => {
    const answers = kinds.map((kind) => [kind, grants.includes(kind) ? "granted" : "denied"]);
    return Object.fromEntries(answers) as Record<PermissionKind, PermissionStatus>;
  });
}

beforeEach(() => vi.clearAllMocks());

test("a granted permission is not requested again", async () => {
  vi.spyOn(permissions, "status").mockResolvedValue("granted");
  expect(await KVPermissionUtil.checkPermission("camera")).toBe(true);
  expect(asked).not.toHaveBeenCalled();
});

test.each([
  [[], ["camera", "microphone"], { camera: false, microphone: true }],
  [["camera"], ["microphone"], { camera: true, microphone: true }],
])("with %j already granted, one request asks for the rest", async (before, missing, answer) => {
  userGrants("microphone");
  vi.spyOn(permissions, "status").mockImplementation(async (kind) => (before.includes(kind) ? "granted" : "denied"));
  expect(await KVPermissionUtil.checkDevices()).toEqual(answer);
  expect(asked.mock.calls).toEqual([[missing]]);
});

test("the start asks for all permissions at once, but only needs storage", async () => {
  userGrants("storage");
  expect(await KVPermissionUtil.checkFilePermission()).toBe(true);
  expect(toast).not.toHaveBeenCalled();

  userGrants("camera", "microphone");
  expect(await KVPermissionUtil.checkFilePermission()).toBe(false);
  expect(asked).toHaveBeenLastCalledWith(["storage", "camera", "microphone"]);
  expect(toast).toHaveBeenCalledOnce();
});
