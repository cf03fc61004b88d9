import type { CommonDataModel } from "../core/state/CommonDataModel";

const lastOrders = new WeakMap<CommonDataModel, Promise<unknown>>();

/**
 * Sends the host's changes to microphones and cameras one after another. Each request contains the rights to both
 * devices, so it must know the result of the last one.
 */
export function inTurn(room: CommonDataModel, order: () => Promise<void>): Promise<void> {
  const ordered = (lastOrders.get(room) ?? Promise.resolve()).then(order);
  lastOrders.set(
    room,
    ordered.catch(() => {}),
  );
  return ordered;
}
