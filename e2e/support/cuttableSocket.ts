import type { Page, WebSocketRoute } from "playwright-core";

/** A proxy between a page and the service that can cut the connection. Must be installed before the page connects. */
export async function cuttableSocket(page: Page): Promise<{ cut(): Promise<void>; mend(): void }> {
  let whole = true;
  let open: WebSocketRoute[] = [];
  // No normal close code: it would mean that the page was closed.
  const breakOff = (socket: WebSocketRoute) => socket.close({ code: 4000 });
  await page.routeWebSocket(/\/ws$/, (socket) => {
    if (whole) open.push(socket, socket.connectToServer());
    else void breakOff(socket);
  });
  return {
    async cut() {
      whole = false;
      await Promise.all(open.map(breakOff));
      open = [];
    },
    mend() {
      whole = true;
    },
  };
}
