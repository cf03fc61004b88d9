import type { Database, SqlJsStatic, SqlValue } from "sql.js";
import { fetchFile } from "../parts/fetchFile";
import { files } from "./files";

export type Row = Record<string, SqlValue>;
/** Runs one statement: once, or once for each row of values. */
type Run = (sql: string, rows?: readonly SqlValue[][]) => void;

const folder = "/databases";

/** A database that works in memory and is kept as a file. */
export class SqliteFile {
  private constructor(
    private readonly name: string,
    private readonly database: Database,
  ) {}

  /** Starts empty if the file does not exist, is no database or cannot be read. */
  static async open(name: string): Promise<SqliteFile> {
    const { Database } = await loadLibrary();
    const file = new SqliteFile(name, new Database(await readKept(pathOf(name))));
    try {
      file.query("PRAGMA schema_version");
      return file;
    } catch (error) {
      console.error(`The database "${name}" begins anew:`, error);
      return new SqliteFile(name, new Database());
    }
  }

  static remove(name: string): Promise<void> {
    return files.remove(pathOf(name));
  }

  query(sql: string, values: SqlValue[] = []): Row[] {
    const statement = this.database.prepare(sql, values);
    try {
      const columns = statement.getColumnNames();
      const rows: Row[] = [];
      while (statement.step()) {
        const row: Row = {};
        const values = statement.get();
        for (let at = 0; at < columns.length; at += 1) row[columns[at] as string] = values[at] as SqlValue;
        rows.push(row);
      }
      return rows;
    } finally {
      statement.free();
    }
  }

  /** Makes all changes or, after an error, none. They can be read at once; the file is written afterwards. */
  async write(changes: (run: Run) => void): Promise<void> {
    this.database.run("BEGIN");
    try {
      changes((sql, rows = [[]]) => {
        const statement = this.database.prepare(sql);
        try {
          for (const values of rows) statement.run(values);
        } finally {
          statement.free();
        }
      });
      this.database.run("COMMIT");
    } catch (error) {
      this.database.run("ROLLBACK");
      throw error;
    }
    await files.write(pathOf(this.name), this.database.export());
  }

  close(): void {
    this.database.close();
  }
}

function pathOf(name: string): string {
  return `${folder}/${name}`;
}

async function readKept(path: string): Promise<Uint8Array | null> {
  try {
    return (await files.list(folder)).includes(path) ? await files.read(path) : null;
  } catch (error) {
    console.error(`"${path}" cannot be read:`, error);
    return null;
  }
}

/** Loaded with the first database, because few pages need it. */
async function loadLibrary(): Promise<SqlJsStatic> {
  const [{ default: start }, { default: program }] = await Promise.all([
    import("sql.js"),
    import("sql.js/dist/sql-wasm-browser.wasm?url"),
  ]);
  // Outside a browser the library finds its own program.
  if (import.meta.env.SSR) return start();
  // The library starts only once. If its program failed to load then, it could not be retried.
  await fetchFile(program);
  return start({ locateFile: () => program });
}
