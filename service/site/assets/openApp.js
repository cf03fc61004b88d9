// The app reports who has shared it.
const [, shareId] = /[?&](shareid=[^&]+)/.exec(location.search) ?? [];
if (shareId) document.querySelector("a.button").search = shareId;
