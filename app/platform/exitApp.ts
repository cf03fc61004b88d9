/** Ends the app: an empty page takes its place, and with the app go its connections and devices. */
export function exitApp(): void {
  location.replace("about:blank");
}
