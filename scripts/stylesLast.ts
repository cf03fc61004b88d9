import type { Plugin } from "vite";

/** Browsers show nothing that stands after a style sheet until they have it. The page's first words need none. */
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
