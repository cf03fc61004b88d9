// Notes a new visit, also if the main script does not arrive.
import "../app/platform/isNewVisit";
import { fetchFile } from "../app/platform/parts/fetchFile";
import { preferences } from "../app/platform/storage/preferences";
import { TabText } from "../app/platform/storage/TabText";

/**
 * Runs while the browser still loads the app's main script, and fetches what a signed-in user sees after it: his home
 * page, or the room that a link opens. The build writes the names of the files into the page.
 */
async function fetchNext(): Promise<void> {
  const isLink = location.search.includes("meetingid=") || new TabText("meetingUrl").text !== "";
  if (!(await preferences.get("kLastLoginedUidKey"))) return;
  const list = document.querySelector<HTMLMetaElement>(`meta[name="${isLink ? "room" : "home"}"]`);
  // The app itself tries again, and tells the user.
  for (const file of list?.content.match(/\S+/g) ?? []) fetchFile(`/${file}`).catch(() => {});
}

void fetchNext();
