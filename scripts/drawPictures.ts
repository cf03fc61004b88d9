import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Plugin } from "vite";
import { type IconPicture, pictures } from "../app/components/pictures/pictures.ts";

const icons = createRequire(import.meta.url)
  .resolve("@tabler/icons/package.json")
  .replace("package.json", "icons/");
const components = new URL("../app/components/", import.meta.url);

/** Draws each of the app's pictures as a separate file, so that a page loads only those it shows. */
export function drawPictures(): Plugin {
  const drawn = new Map<string, string>();
  return {
    name: "draw-pictures",
    config(_, { command }) {
      if (command === "serve") return { define: { __PICTURES__: JSON.stringify("/pictures") } };
      const colours = readColours();
      for (const [name, picture] of Object.entries(pictures))
        drawn.set(`${name}.svg`, drawPicture(name, picture, colours));
      // Browsers cache the files for ever, so a changed picture needs a new address.
      const version = createHash("sha256")
        .update([...drawn.values()].join())
        .digest("hex")
        .slice(0, 8);
      return { define: { __PICTURES__: JSON.stringify(`/assets/pictures-${version}`) } };
    },
    configureServer(server) {
      server.middlewares.use("/pictures", async (request, response, next) => {
        try {
          // Loaded here, because the table imported above does not change after the server has started.
          const table = await server.ssrLoadModule("/app/components/pictures/pictures.ts");
          const name = decodeURIComponent(request.url ?? "").slice(1, -".svg".length);
          if (!Object.hasOwn(table.pictures, name)) return next();
          const picture = drawPicture(name, table.pictures[name]);
          response.writeHead(200, { "Content-Type": "image/svg+xml", "Cache-Control": "no-cache" }).end(picture);
        } catch (error) {
          next(error);
        }
      });
    },
    generateBundle() {
      const folder = JSON.parse(this.environment.config.define?.__PICTURES__);
      for (const [file, source] of drawn)
        this.emitFile({ type: "asset", fileName: `${folder.slice(1)}/${file}`, source });
    },
  };
}

type Colours = Map<string, string>;

function readColours(): Colours {
  const sheet = readFileSync(new URL("look/sheet.css", components), "utf8");
  return new Map(
    [...sheet.matchAll(/--([\w-]+): (#\w+);/g)].map(([, name, value]) => [name, value] as [string, string]),
  );
}

export function drawPicture(name: string, picture: IconPicture | string, colours = readColours()): string {
  const colour = (wanted: string): string => {
    const found = wanted.startsWith("#") ? wanted : colours.get(wanted);
    if (!found) throw new Error(`The picture "${name}" wants a colour that the sheet lacks: ${wanted}`);
    return found;
  };
  if (typeof picture === "string") {
    const source = readFileSync(new URL(`pictures/drawn/${picture}`, components), "utf8");
    return source.replace(/var\(--([\w-]+)\)/g, (_, wanted) => colour(wanted)).replace(/>\s+</g, "><");
  }
  return drawIcon(picture, colour);
}

function drawIcon(picture: IconPicture, colour: (wanted: string) => string): string {
  const { icon, size, fill = 1, cut = [0, 0, 24, 24], on, sign, level } = picture;
  const [width, height] = typeof size === "number" ? [size, size] : size;
  const scale = Math.min((width * fill) / cut[2], (height * fill) / cut[3]);
  const line = picture.line ?? 1.2 + 0.02 * 24 * scale;
  const place = `translate(${round(width / 2 - (cut[0] + cut[2] / 2) * scale)} ${round(height / 2 - (cut[1] + cut[3] / 2) * scale)}) scale(${round(scale)})`;
  const parts = [
    on && `<rect width="${width}" height="${height}" rx="${on.corner ?? width / 2}" fill="${colour(on.colour)}"/>`,
    `<g transform="${place}">${level ? sound(level, colour("soundColor")) : ""}${shapes(icon, colour(picture.colour), line / scale)}</g>`,
    sign && drawSign(sign.icon, colour(sign.colour), width, height),
  ];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${parts.filter(Boolean).join("")}</svg>`;
}

function shapes(icon: string, colour: string, line: number): string {
  const isFilled = icon.startsWith("filled/");
  const source = readFileSync(`${icons}${isFilled ? icon : `outline/${icon}`}.svg`, "utf8");
  const inner = source.slice(source.indexOf(">") + 1, source.lastIndexOf("</svg>"));
  // Each icon starts with an empty square of 24 x 24.
  const paths = inner.replace(/<path stroke="none"[^>]*>/, "").replace(/\s*\n\s*/g, "");
  const pen = isFilled
    ? `fill="${colour}"`
    : `fill="none" stroke="${colour}" stroke-width="${round(line)}" stroke-linecap="round" stroke-linejoin="round"`;
  return `<g ${pen}>${paths}</g>`;
}

/** Fills the capsule of the microphone from below. */
function sound(level: number, colour: string): string {
  const height = round(11 * level);
  return `<clipPath id="a"><rect x="9" y="2" width="6" height="11" rx="3"/></clipPath><rect x="9" y="${round(13 - height)}" width="6" height="${height}" fill="${colour}" clip-path="url(#a)"/>`;
}

function drawSign(icon: string, colour: string, width: number, height: number): string {
  const size = width * 0.46;
  return `<g transform="translate(${round(width - size)} ${round(height - size)}) scale(${round(size / 24)})">${shapes(icon, colour, 2)}</g>`;
}

function round(value: number): number {
  return Math.round(value * 1000) / 1000;
}
