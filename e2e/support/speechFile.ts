import { writeFileSync } from "node:fs";

const rate = 48_000;
const [speaking, pausing] = [2, 2];

/** The formants of each syllable, in Hz. */
const vowels = [
  [730, 1090, 2440],
  [270, 2290, 3010],
  [300, 870, 2240],
  [530, 1840, 2480],
] as const;

/** Writes a sound file: two seconds of speech-like sound, then two of pause, with constant noise. */
export function writeSpeechFile(file: string): void {
  const samples = new Int16Array(rate * (speaking + pausing));
  const echoes = vowels[0].map(() => [0, 0]);
  let phase = 0;
  for (const index of samples.keys()) {
    const time = index / rate;
    const [syllable, within] = [Math.floor(time * 4), (time * 4) % 1];
    phase = (phase + (120 + 25 * Math.sin(time * 3) - 10 * within) / rate) % 1;
    const breath = phase < 0.4 ? Math.sin((Math.PI * phase) / 0.4) ** 2 - 0.2 : -0.2;
    let voice = 0;
    for (const [place, frequency] of (vowels[syllable % vowels.length] ?? vowels[0]).entries()) {
      const damping = Math.exp((-Math.PI * (60 + 30 * place)) / rate);
      const [last = 0, before = 0] = echoes[place] ?? [];
      const turn = 2 * damping * Math.cos((2 * Math.PI * frequency) / rate);
      const sound = breath * (1 - damping) + turn * last - damping * damping * before;
      echoes[place] = [sound, last];
      voice += sound / (1 + place / 2);
    }
    const loudness = time < speaking ? 0.09 * Math.sqrt(Math.sin(Math.PI * Math.min(1, within / 0.85))) : 0;
    const noise = 0.015 * (Math.random() * 2 - 1);
    samples[index] = 32_767 * (loudness * voice + noise);
  }
  writeFileSync(file, Buffer.concat([waveHeader(samples.byteLength), Buffer.from(samples.buffer)]));
}

/** One channel of 16 bits. */
function waveHeader(length: number): Buffer {
  const header = Buffer.from("RIFF____WAVEfmt ________________________data____");
  header.writeUInt32LE(36 + length, 4);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate * 2, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write("data", 36);
  header.writeUInt32LE(length, 40);
  return header.subarray(0, 44);
}
