import type { Plugin } from "vite";

/** Browsers show nothing after a style sheet until it is loaded. The page's first words need no styles. */
export function stylesLast(): Plugin {
  return {
    name: "styles-last",
    apply: "build",
    transformIndexHtml: {
      order: "post",
      handler(html) {
        const [sheet = ""] = /^ *<link rel="stylesheet".*\n/m.exec(html) ?? [];
        return html.replace(sheet, "").replace("  </body>", `${sheet}  </body>`);
      },
    },
  };
}
