import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { readJson } from "./readJson";

const lines = (members: string) => `\uFEFF{\n  "members": [\n${members}\n  ]\n}\n`;
const ann = '    { "name": "Ann" }';

test.each([
  ["a byte order mark", lines(ann), undefined],
  ["no comma between two members", lines(`${ann},\n${ann}\n${ann}`), "line 5: "],
  ["a comma after the last member", lines(`${ann},\n${ann},`), "line 4: "],
  ["single quotes", lines(`${ann},\n{ 'name': "Ben" }`), "line 4: "],
  ["no end", "{", "JSON"],
])("a file with %s", (_, text, fault) => {
  const folder = mkdtempSync(join(tmpdir(), "kestova-json-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "company.json");
  writeFileSync(file, text);
  if (fault) expect(() => readJson(file)).toThrow(fault);
  else expect(readJson(file)).toEqual({ members: [{ name: "Ann" }] });
});
