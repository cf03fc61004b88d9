import { writeFileSync } from "node:fs";

/** Colours as stored in a camera file: blueness and redness. */
const colours = { red: [100, 220], green: [60, 60], blue: [220, 100] } as const;
export type Colour = keyof typeof colours;

const [width, height, frames] = [1280, 720, 10];

/** Writes a video of one colour with a moving bright bar, to replace the fake camera's picture. */
export function writeCameraFile(file: string, colour: Colour): void {
  const [blueness, redness] = colours[colour];
  const parts = [Buffer.from(`YUV4MPEG2 W${width} H${height} F20:1 Ip A1:1 C420jpeg\n`)];
  for (let frame = 0; frame < frames; frame += 1) {
    const light = Buffer.alloc(width * height, 110);
    const bar = (frame * height) / frames;
    light.fill(170, Math.floor(bar) * width, Math.floor(bar + height / frames) * width);
    parts.push(
      Buffer.from("FRAME\n"),
      light,
      Buffer.alloc((width * height) / 4, blueness),
      Buffer.alloc((width * height) / 4, redness),
    );
  }
  writeFileSync(file, Buffer.concat(parts));
}
