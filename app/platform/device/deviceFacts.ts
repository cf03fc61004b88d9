interface AndroidFacts {
  model: string;
  sdkLevel: number;
}

interface IOSFacts {
  systemName: string;
  systemVersion: string;
  model: string;
  /** The owner's name for the device. Browsers do not reveal it, so this is the model. */
  name: string;
}

/** What newer browsers tell of the device, besides the user agent text. */
interface Hints {
  getHighEntropyValues(names: string[]): Promise<{ model?: string; platform?: string; platformVersion?: string }>;
}

const unknownModel = "Browser";

export async function androidFacts(): Promise<AndroidFacts> {
  const { userAgentData, userAgent } = navigator as Navigator & { userAgentData?: Hints };
  const hints = await userAgentData?.getHighEntropyValues(["model", "platformVersion"]).catch(() => undefined);
  const [, versionInText, modelInText] =
    /Android (\d+)[^;)]*(?:; ([^;)]+?)(?: Build\/[^;)]*)?)?[;)]/.exec(userAgent) ?? [];
  const version =
    hints?.platform === "Android" ? Number.parseInt(hints.platformVersion ?? "", 10) : Number(versionInText);
  // Newer browsers write "K" for every model.
  const model = hints?.model || (modelInText === "K" ? "" : modelInText) || unknownModel;
  return { model, sdkLevel: sdkLevel(version) };
}

export function iosFacts(): IOSFacts {
  const { userAgent } = navigator;
  const model = /iPhone|iPad|iPod/.exec(userAgent)?.[0] ?? "iPad";
  const version = /OS (\d+(?:_\d+)*) like Mac/.exec(userAgent) ?? /Version\/(\d+(?:\.\d+)*)/.exec(userAgent);
  return { systemName: "iOS", systemVersion: version?.[1]?.replaceAll("_", ".") ?? "", model, name: model };
}

/** Android 12 had two levels; 31 stands for both. */
function sdkLevel(androidVersion: number): number {
  const levels: Record<number, number> = { 5: 21, 6: 23, 7: 24, 8: 26, 9: 28, 10: 29, 11: 30, 12: 31 };
  return levels[androidVersion] ?? (androidVersion > 12 ? androidVersion + 20 : 34);
}
