/** Whether the user has zoomed in. One finger then moves the page. */
export function isZoomed(): boolean {
  return Math.abs((window.visualViewport?.scale ?? 1) - 1) > 0.01;
}

/** Shows the whole page again. Browsers do this when a page sets its scale anew. */
export function undoZoom(): void {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name="viewport"]');
  if (!viewport || !isZoomed()) return;
  const { content } = viewport;
  viewport.content = "width=device-width";
  viewport.content = content;
}
