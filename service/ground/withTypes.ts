/**
 * Returns the values with the types of the examples, and throws an error that names the first one of another type.
 * Numbers may be in quotes, and `null` stands for a value that is left out. Names without an example are kept.
 */
export function withTypes<Values extends object>(given: Values, examples: object, path = ""): Values {
  const known = new Map<string, unknown>(Object.entries(examples));
  const typed = Object.entries(given).flatMap(([name, value]): [string, unknown][] => {
    const example = known.get(name);
    if (value === null) return [];
    if (example === undefined) return [[name, value]];
    const place = path + name;
    if (kindOf(value) !== kindOf(example)) {
      if (typeof example !== "number" || typeof value !== "string" || !/^\d+$/.test(value))
        throw new Error(`${place} must be ${kindOf(example)}`);
      return [[name, Number(value)]];
    }
    return [[name, hasNames(value) ? withTypes(value, example as object, `${place}.`) : value]];
  });
  return Object.fromEntries(typed) as Values;
}

export function hasNames(value: unknown): value is object {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

function kindOf(value: unknown): string {
  if (Array.isArray(value)) return "a list";
  const kinds = { string: "a text in quotes", number: "a number", boolean: "true or false" };
  return kinds[typeof value as keyof typeof kinds] ?? 'an object like { "name": … }';
}
