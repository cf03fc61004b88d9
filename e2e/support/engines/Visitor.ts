import { vi } from "vitest";
import { patience } from "../patience";
import type { RemoteWindow } from "./RemoteWindow";

/** Uses the app in such a window as people do: finds controls by their names, and presses them. */
export class Visitor {
  constructor(private readonly window: RemoteWindow) {}

  /** Presses the control whose name begins like this, as soon as it stands still and can be pressed. */
  async press(name: string): Promise<void> {
    let before: string | undefined;
    const find = async () => {
      const place = await this.window.evaluate<Place | null>(`(${placeOf})(${JSON.stringify(name)})`);
      const isStill = place !== null && String(place) === before;
      before = String(place);
      return isStill && place;
    };
    const [x, y] = await this.waitFor(name, find);
    const steps = [{ type: "pointerMove", x, y }, ...["pointerDown", "pointerUp"].map((type) => ({ type, button: 0 }))];
    await this.window.act([{ type: "pointer", id: "mouse", parameters: { pointerType: "mouse" }, actions: steps }]);
  }

  async type(text: string): Promise<void> {
    const steps = [...text].flatMap((value) => ["keyDown", "keyUp"].map((type) => ({ type, value })));
    await this.window.act([{ type: "key", id: "keyboard", actions: steps }]);
  }

  async sees(text: RegExp): Promise<void> {
    await this.waitFor(text, async () => text.test(await this.text()));
  }

  /** Calls `look` until it returns a value. The error names what was `wanted`. */
  async waitFor<Found>(wanted: string | RegExp, look: () => Promise<Found>) {
    try {
      return await vi.waitUntil(look, { timeout: patience, interval: 100 });
    } catch (cause) {
      throw new Error(`No "${wanted}" in: ${await this.text()}`, { cause });
    }
  }

  private text(): Promise<string> {
    return this.window.evaluate("document.body.innerText");
  }
}

type Place = [x: number, y: number];

/** Runs in the page. Returns the middle of the first control with this name that nothing covers. */
function placeOf(name: string): Place | null {
  if (document.querySelector("[data-resting]")) return null;
  for (const control of document.querySelectorAll<HTMLElement>("button:enabled, input, [role=listbox]")) {
    const { x, y, width, height } = control.getBoundingClientRect();
    const middle: Place = [Math.round(x + width / 2), Math.round(y + height / 2)];
    const names = [control.getAttribute("aria-label"), control.getAttribute("placeholder"), control.textContent];
    const bearsIt = names.some((one) => one?.replace(/\s+/g, " ").trim().startsWith(name));
    if (bearsIt && control.contains(document.elementFromPoint(...middle))) return middle;
  }
  return null;
}
