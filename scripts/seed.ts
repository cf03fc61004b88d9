import { rmSync, writeFileSync } from "node:fs";
import { parseArgs } from "node:util";
import { readJson } from "../service/ground/readJson";
import { seed } from "../service/seed";
import { changeData } from "./changeData";

/** Fills a data folder, and shows the new passwords once: on the screen, or in a file that only its owner can read. */
const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: { data: { type: "string" }, out: { type: "string" } },
});
const [file] = positionals;
if (!file || !values.data) {
  console.error("npm run seed -- <seed.json> --data <folder> [--out <file>]");
  process.exit(1);
}
await changeData(values.data, async (store) => {
  const notes: string[] = [];
  const seeded = JSON.stringify(await seed(store, readJson(file), (line) => notes.push(line)), null, 2);
  if (values.out) {
    try {
      // An existing file would keep its permissions.
      rmSync(values.out, { force: true });
      writeFileSync(values.out, `${seeded}\n`, { mode: 0o600 });
    } catch (error) {
      // The passwords are stored nowhere else.
      console.info(seeded);
      throw error;
    }
  } else {
    console.info(seeded);
  }
  // Not among the output, which scripts read.
  console.error(notes.join("\n"));
});
