/** Names that app and host agree on between themselves. */
export const deepLinkChannel = "kestova_deeplink";
export const deepLinkEvents = "kestova_deeplink_event";

/** The view that shows web pages. Each has a method channel of its own: this name, "_" and the view's id. */
export const webViewType = "kestova_webview";
