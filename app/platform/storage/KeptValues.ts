import { profile } from "../address";
import { type Preference, stores } from "./stores";

/** Values by key, cached in memory and written through to the disk. Other tabs of the same profile get each change. */
export class KeptValues {
  private values: Promise<Map<string, Preference>> | undefined;
  private tabs: BroadcastChannel | undefined;

  constructor(private readonly name: "preferences" | "host") {}

  async get(key: string): Promise<Preference | null> {
    return (await this.load()).get(key) ?? null;
  }

  /** Later reads get the new value at once. The answer says whether it has reached the disk. */
  set(key: string, value: Preference): Promise<boolean> {
    return this.change(key, structuredClone(value));
  }

  remove(key: string): Promise<boolean> {
    return this.change(key, undefined);
  }

  private async change(key: string, value: Preference | undefined): Promise<boolean> {
    apply(await this.load(), key, value);
    this.tabs?.postMessage({ key, value });
    try {
      const disk = await stores();
      if (value === undefined) await disk.delete(this.name, key);
      else await disk.put(this.name, value, key);
      return true;
    } catch (error) {
      console.error(`"${key}" is kept until the page closes only:`, error);
      return false;
    }
  }

  private load(): Promise<Map<string, Preference>> {
    this.values ??= this.read();
    return this.values;
  }

  private async read(): Promise<Map<string, Preference>> {
    try {
      // Listening comes first, so that nothing is missed while the disk is read.
      this.tabs = new BroadcastChannel(`kestova ${profile} ${this.name}`);
      this.tabs.onmessage = async ({ data }) => apply(await this.load(), data.key, data.value);
      // In Node an open channel would keep the process alive.
      (this.tabs as { unref?: () => void }).unref?.();
      const { store } = (await stores()).transaction(this.name);
      const [keys, values] = await Promise.all([store.getAllKeys(), store.getAll()]);
      return new Map(keys.map((key, index) => [key, values[index] as Preference]));
    } catch (error) {
      console.error("What was kept before cannot be read:", error);
      return new Map();
    }
  }
}

function apply(values: Map<string, Preference>, key: string, value: Preference | undefined): void {
  if (value === undefined) values.delete(key);
  else values.set(key, value);
}
