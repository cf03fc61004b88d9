// Invitations are written without any encoding, so a plus in a title is a plus.
const query = new URLSearchParams(location.search.replaceAll("+", "%2B"));

function show(id, text) {
  if (!text) return;
  const row = document.getElementById(id);
  row.querySelector("dd").textContent = text;
  row.hidden = false;
}

function times() {
  const begin = Number(query.get("starttime"));
  const seconds = Number(query.get("duration"));
  if (!(begin > 0) || !(seconds >= 0)) return "";
  const written = new Intl.DateTimeFormat(document.documentElement.lang, {
    weekday: "long",
    year: "numeric",
    month: "long",
    day: "numeric",
    hour: "2-digit",
    minute: "2-digit",
    hourCycle: "h23",
  });
  try {
    return written.formatRange(begin, begin + seconds * 1000);
  } catch {
    // A time that no calendar has.
    return "";
  }
}

show("title", query.get("title"));
show("time", times());
show("number", query.get("meetingid"));
// The app reads the invitation itself.
document.querySelector("a.button").search = location.search;
