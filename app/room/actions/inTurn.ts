import type { CommonDataModel } from "../core/state/CommonDataModel";

const lastOrders = new WeakMap<CommonDataModel, Promise<unknown>>();

/**
 * Gives the host's orders about microphones and cameras one after another. An order names both devices, so it has to know
 * what the last one has changed.
 */
export function inTurn(room: CommonDataModel, order: () => Promise<void>): Promise<void> {
  const ordered = (lastOrders.get(room) ?? Promise.resolve()).then(order);
  lastOrders.set(
    room,
    ordered.catch(() => {}),
  );
  return ordered;
}
