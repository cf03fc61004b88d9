import { callApp, insideApp } from "/bridge.js";

// Only the app can take the answer.
if (!insideApp) location.replace(`/download${location.search}`);

const form = document.querySelector("form");
const send = form.querySelector("button");
const troubles = document.getElementById("troubles");
const thanks = { en: "Thank you. Your answer helps us.", zh: "感谢您的反馈！" }[document.documentElement.lang];

form.addEventListener("change", () => {
  const score = Number(new FormData(form).get("score"));
  send.disabled = !score;
  troubles.hidden = !score || score > 3;
});

form.addEventListener("submit", async (event) => {
  event.preventDefault();
  send.disabled = true;
  const given = new FormData(form);
  const [uid, appid, channelname] = await Promise.all(
    ["getUid", "getAppId", "getChannelName"].map((method) => callApp("User", method)),
  );
  // The app takes texts only.
  callApp("User", "sendUserReportData", {
    uid,
    appid,
    score: given.get("score"),
    type: troubles.hidden ? "" : given.getAll("type").join(","),
    description: given.get("description"),
    time: String(Date.now()),
    channelname,
    typeOrigin: "meeting",
  });
  form.hidden = true;
  document.getElementById("thanks").textContent = thanks;
  callApp("User", "showEndPage");
});
