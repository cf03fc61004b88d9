// Tells the app who has shared the link. The app reports this.
const [, shareId] = /[?&](shareid=[^&]+)/.exec(location.search) ?? [];
if (shareId) document.querySelector("a.button").search = shareId;
