import { callApp, insideApp, postToApp } from "/bridge.js";

/** Binds a phone number or an e-mail address: to the signed-in account, or to a social account that signs in first. */
const forEmail = location.pathname === "/bind-email";
const socialTicket = location.pathname === "/bind-phone" ? new URLSearchParams(location.search).get("ticket") : null;

const texts = {
  en: {
    account: forEmail ? "Email address" : "Phone number",
    purpose: forEmail
      ? "We send a code to your address. You can then sign in with it."
      : "We send a code to your phone. You can then sign in with the number. Outside mainland China, begin with + and the country code.",
    send: "Send code",
    sendAgain: (seconds) => `Again in ${seconds} s`,
    sent: "The code is on its way.",
    saved: forEmail ? "Your email address is saved." : "Your phone number is saved.",
    onlyInside: "Open this page in Kestova, under Me, My account.",
    enterAccount: forEmail ? "Enter your email address." : "Enter your phone number.",
    enterCode: "Enter the six digits of the code.",
    account_wrong: forEmail
      ? "This is no email address."
      : "This is no phone number. Abroad it begins with + and the country code.",
    taken: forEmail ? "Another account has this address." : "Another account has this number.",
    has_one: forEmail ? "Your account has an email address already." : "Your account has a phone number already.",
    consent: (known) => `Your password, or the code sent to ${known}`,
    enterConsent: "Enter your password, or the second code.",
    consent_wrong: "The password or the second code is wrong.",
    consent_expired: "The second code is no longer valid. Send a new one.",
    later: "Too many tries. Please wait a minute.",
    code_wrong: "The code is wrong.",
    code_expired: "The code is no longer valid. Send a new one.",
    expired: "This page has been open for too long. Go back and open it again.",
    failed: "That did not work. Check your connection and try again.",
  },
  zh: {
    account: forEmail ? "邮箱地址" : "手机号",
    purpose: forEmail
      ? "我们会向该邮箱发送验证码。绑定后可使用邮箱登录。"
      : "我们会向该手机发送验证码。绑定后可使用手机号登录。中国大陆以外的号码请以 + 和国家代码开头。",
    send: "获取验证码",
    sendAgain: (seconds) => `${seconds} 秒后重发`,
    sent: "验证码已发送。",
    saved: forEmail ? "邮箱绑定成功。" : "手机号绑定成功。",
    onlyInside: "请在 Kestova 的“我的账号”中打开此页面。",
    enterAccount: forEmail ? "请输入邮箱地址。" : "请输入手机号。",
    enterCode: "请输入六位验证码。",
    account_wrong: forEmail ? "邮箱地址不正确。" : "手机号不正确。境外号码请以 + 和国家代码开头。",
    taken: forEmail ? "该邮箱已被其他账号绑定。" : "该手机号已被其他账号绑定。",
    has_one: forEmail ? "您的账号已绑定邮箱。" : "您的账号已绑定手机号。",
    consent: (known) => `登录密码，或发送至 ${known} 的验证码`,
    enterConsent: "请输入登录密码或第二个验证码。",
    consent_wrong: "登录密码或第二个验证码错误。",
    consent_expired: "第二个验证码已失效，请重新获取。",
    later: "尝试次数过多，请一分钟后再试。",
    code_wrong: "验证码错误。",
    code_expired: "验证码已失效，请重新获取。",
    expired: "页面已过期，请返回后重新打开。",
    failed: "操作失败，请检查网络后重试。",
  },
}[document.documentElement.lang];

const form = document.querySelector("form");
const { account, code, consent, send, save } = form.elements;
const message = form.querySelector(".message");
const purpose = document.getElementById("purpose");

/** Chinese keyboards also have wide digits. */
const typedIn = ({ value }) => value.normalize("NFKC").trim();

function say(text, bad = false) {
  message.textContent = text;
  message.classList.toggle("bad", bad);
}

/** Posts to the site and gives the answer's fields. A refusal throws the key of its text. */
async function ask(step, fields, signal) {
  let answer;
  try {
    const headers = { "Content-Type": "application/json" };
    const response = await fetch(`/bind/${step}`, { method: "POST", headers, body: JSON.stringify(fields), signal });
    answer = await response.json();
  } catch {
    throw "failed";
  }
  if (answer.error) throw answer.error;
  return answer;
}

/** The app's answer, or a failure after a timeout: the app does not answer if nobody is signed in. */
function fromApp(method, signal) {
  return Promise.race([
    callApp("User", method),
    new Promise((_, reject) => {
      signal.addEventListener("abort", () => reject("failed"));
    }),
  ]);
}

let binding;

/** Starts a binding. A social ticket works only once. The app gives a new one each time, so its pages never expire. */
async function begin(signal) {
  if (binding && socialTicket) return;
  const who = socialTicket
    ? { ticket: socialTicket }
    : {
        uid: await fromApp("getUid", signal),
        ticket: await fromApp("getOTP", signal),
        kind: forEmail ? "email" : "mobile",
      };
  const started = await ask("start", who, signal);
  binding = started.binding;
  if (!started.known) return;
  // Otherwise a person who borrows the phone could take over the account.
  document.getElementById("consent-label").textContent = texts.consent(started.known);
  consent.closest("label").hidden = false;
}

/** Runs one step with its button disabled, and shows what went wrong. The timeout is 15 s. */
async function step(button, run) {
  button.disabled = true;
  button.setAttribute("aria-busy", "true");
  say("");
  try {
    await run(AbortSignal.timeout(15_000));
  } catch (reason) {
    say(texts[reason] ?? texts.failed, true);
    button.disabled = false;
  }
  button.removeAttribute("aria-busy");
}

function countDown(seconds) {
  send.textContent = seconds ? texts.sendAgain(seconds) : texts.send;
  send.disabled = seconds > 0;
  if (seconds) setTimeout(countDown, 1000, seconds - 1);
}

send.addEventListener("click", () => {
  if (!typedIn(account)) {
    say(texts.enterAccount, true);
    account.focus();
    return;
  }
  step(send, async (signal) => {
    await begin(signal);
    await ask("code", { binding, account: typedIn(account) }, signal);
    say(texts.sent);
    code.focus();
    countDown(50);
  });
});

form.addEventListener("submit", (event) => {
  event.preventDefault();
  if (!binding || !/^\d{6}$/.test(typedIn(code))) {
    say(binding ? texts.enterCode : texts.enterAccount, true);
    (binding ? code : account).focus();
    return;
  }
  if (!consent.value && !consent.closest("label").hidden) {
    say(texts.enterConsent, true);
    consent.focus();
    return;
  }
  step(save, async (signal) => {
    const proofs = { code: typedIn(code), consent: consent.value };
    const saved = await ask("finish", { binding, account: typedIn(account), ...proofs }, signal);
    form.hidden = true;
    purpose.textContent = texts.saved;
    if (socialTicket) tellSignIn(saved);
    else {
      callApp("User", "complete");
      document.getElementById("done").hidden = false;
    }
  });
});

/** Tells the app, which then signs in by itself. It listens on one of the two channels, depending on the phone. */
function tellSignIn(saved) {
  const message = JSON.stringify({ module: "ui", name: "lgnBindMobileSuccess", parameters: JSON.stringify(saved) });
  for (const channel of ["OlvyWKWebViewAPI", "AndroidJSInterfaceV2"]) postToApp(channel, message);
}

document.getElementById("done").addEventListener("click", () => callApp("Platform", "closeWebview"));

document.getElementById("account-label").textContent = texts.account;
account.type = forEmail ? "email" : "tel";
account.autocomplete = forEmail ? "email" : "tel";
purpose.textContent = insideApp ? texts.purpose : texts.onlyInside;
form.hidden = !insideApp;
countDown(0);
