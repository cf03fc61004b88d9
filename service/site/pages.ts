import { readFileSync } from "node:fs";
import { join } from "node:path";
import { linkedMeeting, readLink } from "../../protocol/meetingLink";
import type { CurrentPlan } from "./currentPlan";

export type Language = "en" | "zh";

/**
 * The product's own pages, by their address. Each body contains its texts in both languages. The style sheet shows
 * those of the page's language.
 */
const pages: Record<string, { body: string; en: string; zh: string }> = {
  "/user-licence": { body: "user-licence", en: "User Agreement", zh: "用户注册协议" },
  "/licence": { body: "licence", en: "Privacy Policy", zh: "隐私政策" },
  "/download": { body: "open-app", en: "Video meetings with Kestova", zh: "Kestova 视频会议" },
  "/share": { body: "open-app", en: "Video meetings with Kestova", zh: "Kestova 视频会议" },
  "/meeting-share": { body: "meeting-share", en: "You are invited to a meeting", zh: "邀请您参加会议" },
  "/bind-mobile": { body: "bind", en: "Add phone number", zh: "绑定手机号" },
  "/bind-email": { body: "bind", en: "Add email address", zh: "绑定邮箱" },
  "/bind-phone": { body: "bind", en: "Add phone number", zh: "绑定手机号" },
  "/feedback": { body: "feedback", en: "How was your meeting?", zh: "本次会议体验如何？" },
};

/** The language that the address asks for, else the browser's first one. */
export function pageLanguage(address: URL, acceptLanguage = ""): Language {
  return /^zh/i.test(address.searchParams.get("lang") ?? acceptLanguage) ? "zh" : "en";
}

interface PageFacts {
  language: Language;
  insideApp: boolean;
  appOrigin: string;
  planOf: (number: string) => CurrentPlan | undefined;
}

/** The whole page, or `undefined` for an unknown address. Inside the app, the app's own bar shows the title. */
export function sitePage(
  { pathname, search }: URL,
  { language, insideApp, appOrigin, planOf }: PageFacts,
): string | undefined {
  const page = Object.hasOwn(pages, pathname) ? pages[pathname] : undefined;
  if (!page) return undefined;
  const title = page[language];
  const body = readFileSync(join(import.meta.dirname, "pages", `${page.body}.html`), "utf8");
  return `<!doctype html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<meta name="app" content="${appOrigin}">
<title>${title}</title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="/site.css">
<script type="module" src="/bridge.js"></script>
</head>
<body>
<main>
<h1${insideApp ? ' class="hidden"' : ""}>${title}</h1>
${filledIn(body, { app: appOrigin, ...invitation(search, appOrigin, planOf) })}</main>
</body>
</html>
`;
}

/** What the link of an invitation says, and where it leads. */
function invitation(search: string, appOrigin: string, planOf: PageFacts["planOf"]): Record<string, string> {
  const link = readLink(search);
  const number = linkedMeeting(link) ?? "";
  return {
    ...Object.fromEntries(["title", "starttime", "duration"].map((name) => [name, link.get(name) ?? ""])),
    ...planOf(number),
    number,
    // The app reads the invitation itself.
    invitation: new URL(search, appOrigin).href,
  };
}

/** Inserts texts from outside into a page. They are escaped, so they cannot become HTML. */
function filledIn(body: string, facts: Record<string, string>): string {
  return body.replaceAll(/\{(\w+)\}/g, (_, name) =>
    (facts[name] ?? "").replaceAll(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`),
  );
}
