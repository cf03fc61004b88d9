import { defaults, randomKeys, type Settings } from "./settings";

/** Settings without a default value. Only their names count. */
const optional: Required<Pick<Settings, "certificate" | "listen">> & { build: Required<Settings["build"]> } = {
  certificate: { key: "", cert: "" },
  listen: { host: "", appPort: 0, sitePort: 0 },
  build: {
    platform: "",
    country: "",
    supportMailbox: "",
    isTestEnvi: false,
    isLabOpen: false,
    testNumberPrefix: "",
    sentryDSN: "",
    socialAppIds: { wechat: "", qq: "", dingtalk: "" },
  },
};

/** Names in the settings file that have no effect, probably because they are misspelt. */
export function unknownSettings(settings: Settings): string[] {
  return unknownNames(settings, { ...defaults, ...randomKeys(), ...optional });
}

function unknownNames(given: object, known: object): string[] {
  const values = new Map(Object.entries(known));
  return Object.entries(given).flatMap(([name, value]) => {
    if (!values.has(name)) return [name];
    const inside = hasNames(value) && hasNames(values.get(name)) ? unknownNames(value, values.get(name)) : [];
    return inside.map((part) => `${name}.${part}`);
  });
}

function hasNames(value: unknown): value is object {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
