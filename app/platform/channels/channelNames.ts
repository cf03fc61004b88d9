/** Names that app and host agree on between themselves. */
export const deepLinkChannel = "kestova_deep_link";
export const deepLinkEvents = "kestova_deep_link_event";

/** The view that shows web pages. Each has a method channel of its own: this name, "_" and the view's id. */
export const webViewType = "KestovaWebView";
