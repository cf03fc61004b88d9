import { Store } from "../service/store/Store";

/** Runs the work of a command on a data folder, also beside a running service. */
export async function changeData(folder: string, work: (store: Store) => void | Promise<void>): Promise<void> {
  let store: Store | undefined;
  try {
    store = new Store(folder);
    if (store.isNew) console.error(`There was no database in the folder "${folder}", so it has a new one now`);
    await work(store);
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    process.exitCode = 1;
  } finally {
    store?.close();
  }
}
