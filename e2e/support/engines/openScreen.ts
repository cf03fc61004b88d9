import { Program } from "./Program";

/** Opens a screen that nobody looks at. Without one, WebKit does not start, and Firefox has no WebGL. */
export async function openScreen(): Promise<{ display: string; close(): Promise<void> }> {
  const program = new Program("Xvfb", ["-displayfd", "1", "-screen", "0", "1000x1000x24"]);
  return { display: `:${await program.prints(/^(\d+)\n/m)}`, close: () => program.stop() };
}
