import { useEffect } from "react";
import { loadPicture } from "../../pictures/Picture";
import { type ListEndTexts, ListEndView } from "./ListEndView";
import type { ListEnd } from "./RefreshController";
import { RefreshList, type RefreshListProps } from "./RefreshList";

const headerTexts: ListEndTexts = {
  idle: "Pull_refreshing",
  armed: "Release_refreshing",
  running: "Refreshing",
  finished: "Refreshed",
  failed: "Refresh_fail",
};
const footerTexts: ListEndTexts = {
  idle: "Pull_load_more",
  armed: "Release_load",
  running: "Loading",
  finished: "Loaded",
  failed: "Load_fail",
};

const look = {
  header: { extent: 60, triggerDistance: 70 },
  footer: { extent: 60, triggerDistance: 70 },
  drawHeader: (end: ListEnd) => <ListEndView end={end} texts={headerTexts} />,
  drawFooter: (end: ListEnd, retry?: () => void) => <ListEndView end={end} texts={footerTexts} retry={retry} isLower />,
  loadsByItself: true,
  showOutcome: 1000,
};

/** The app's refreshable list. It loads more by itself near its end; the caller ends each load through the controller. */
export function VXRefreshList(props: RefreshListProps) {
  // Loaded in advance, because most failures happen without a network to fetch the icon.
  useEffect(() => loadPicture("base/icon_failed"), []);
  return <RefreshList {...props} look={look} />;
}
