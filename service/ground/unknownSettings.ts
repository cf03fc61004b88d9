import { exampleSettings, type Settings } from "./settings";
import { hasNames } from "./withTypes";

/** Names in the settings file that have no effect, probably because they are misspelt. */
export function unknownSettings(settings: Settings): string[] {
  return unknownNames(settings, exampleSettings);
}

function unknownNames(given: object, known: object): string[] {
  const values = new Map(Object.entries(known));
  return Object.entries(given).flatMap(([name, value]) => {
    if (!values.has(name)) return [name];
    const inside = hasNames(value) && hasNames(values.get(name)) ? unknownNames(value, values.get(name)) : [];
    return inside.map((part) => `${name}.${part}`);
  });
}
