import { parseArgs } from "node:util";
import { renumber } from "../service/renumber";
import { changeData } from "./changeData";

/** Gives an account another phone number. */
const { positionals, values } = parseArgs({ allowPositionals: true, options: { data: { type: "string" } } });
const [from, to, ...rest] = positionals;
if (!from || !to || rest.length > 0 || !values.data) {
  console.error('npm run renumber -- "<number>" "<new number>" --data <folder>');
  process.exit(1);
}
await changeData(values.data, (store) => console.info(renumber(store, from, to)));
