// Shows the time in the reader's time zone, which only the browser knows.
const time = document.getElementById("time");
const begin = Number(time.dataset.start);
const end = begin + Number(time.dataset.duration) * 1000;
// Some links have an invalid time.
if (begin > 0 && begin <= end && end <= 8.64e15) {
  const written = new Intl.DateTimeFormat(document.documentElement.lang, {
    weekday: "long",
    year: "numeric",
    month: "long",
    day: "numeric",
    hour: "2-digit",
    minute: "2-digit",
    hourCycle: "h23",
    timeZoneName: "short",
  });
  time.textContent = written.formatRange(begin, end);
  // WebKit does not notice by the style sheet that the time is no longer empty.
  time.parentElement.hidden = false;
}

// Some chat apps show links in a browser of their own, which has no devices.
document.getElementById("no-devices").hidden = navigator.mediaDevices !== undefined;
