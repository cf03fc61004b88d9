/*
 * Connects a host without drawing anything, then offers the file store and the log zipper on
 * `window`.
 */
import { zipLogs } from "../../app/core/log/zipLogs";
import { connectHost } from "../../app/platform/channels/channels";
import { files } from "../../app/platform/storage/files";
import { createHost } from "../../host/createHost";

/** The app's log without an app. */
const logs = { files, zipLogs };

declare global {
  interface Window {
    logs: typeof logs;
  }
}

// Comes first, so that whoever finds `window.logs` also finds the host connected.
connectHost(createHost());
window.logs = logs;
