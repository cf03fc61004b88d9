/**
 * Connects a page to the app, which shows it in a frame. The page calls methods of the app, posts on the app's channels
 * and runs the scripts that the app sends. It exchanges messages with the app's own origin only.
 */
const app = document.querySelector('meta[name="app"]').content;

export const insideApp = window.parent !== window;

function send(message) {
  window.parent.postMessage(message, app);
}

let calls = 0;

/** Calls a method of the app. Data is a text or an object. Some methods never answer: don't wait for those. */
export function callApp(namespace, method, data = "") {
  return new Promise((resolve) => {
    calls += 1;
    // The app answers by calling this function of the page, and then deletes it.
    const answer = `answerOfCall${calls}`;
    window[answer] = resolve;
    send({ t: "call", namespace, method, message: JSON.stringify({ _jscbstub: answer, data }) });
  });
}

/** Posts a text on one of the app's channels. */
export function postToApp(name, message) {
  send({ t: "channel", name, message });
}

function outcomeOf(script) {
  try {
    // An indirect call, so that it runs like a script of the page.
    // biome-ignore lint/security/noGlobalEval: the app drives its own pages with scripts, and only it gets here
    return JSON.stringify(globalThis.eval(script)) ?? "null";
  } catch (error) {
    console.error("A script of the app failed:", error);
    return "null";
  }
}

window.addEventListener("message", ({ source, origin, data }) => {
  if (!insideApp || source !== window.parent || origin !== app || data?.t !== "eval") return;
  send({ t: "value", id: data.id, value: outcomeOf(String(data.script)) });
});
