type Form = string | readonly [Form] | { readonly [name: string]: Form };

/** The fields of a seed with their types. Fields with "?" may be missing, and so may all lists. */
const form: Form = {
  accounts: [{ key: "string", mobile: "string?", email: "string?", nick: "string?", permissionFlag: "number?" }],
  companies: [
    {
      key: "string",
      name: "string",
      image: "string?",
      departments: [{ key: "string", name: "string", parent: "string?" }],
      members: [
        {
          name: "string",
          account: "string?",
          mobile: "string?",
          email: "string?",
          departments: ["string"],
        },
      ],
    },
  ],
  meetings: [
    {
      key: "string",
      organiser: "string",
      title: "string",
      begin: "string",
      minutes: "number",
      invited: ["string"],
      cycle: "string?",
      password: "boolean?",
    },
  ],
  barred: [{ device: "string", hours: "number" }],
};

/** Throws an error that names the first field that is misspelt, missing or of another type. */
export function checkSeed(seed: unknown): void {
  check(seed, form, "The seed");
}

function check(value: unknown, form: Form, place: string): void {
  if (typeof form === "string") {
    const type = form.replace("?", "");
    if (value === undefined && type !== form) return;
    if (typeof value !== type) throw new Error(`${place} ${value === undefined ? "is missing" : `must be a ${type}`}`);
  } else if (isList(form)) {
    if (value === undefined) return;
    if (!Array.isArray(value)) throw new Error(`${place} must be a list`);
    value.forEach((item, index) => {
      check(item, form[0], `${place}[${index}]`);
    });
  } else {
    if (typeof value !== "object" || value === null || Array.isArray(value))
      throw new Error(`${place} must be an object`);
    const odd = Object.keys(value).find((name) => !Object.hasOwn(form, name));
    if (odd === "formerly")
      throw new Error(
        `${place} has "formerly", which is no longer used. Remove it from all members. If somebody gets another number, run "npm run renumber"`,
      );
    if (odd !== undefined) throw new Error(`${place} has "${odd}", but may only have ${Object.keys(form).join(", ")}`);
    const fields = new Map(Object.entries(value));
    for (const [name, part] of Object.entries(form)) check(fields.get(name), part, `${place}.${name}`);
  }
}

function isList(form: Form): form is readonly [Form] {
  return Array.isArray(form);
}
