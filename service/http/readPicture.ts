interface Picture {
  type: string;
  /** In pixels. */
  width: number;
  height: number;
}

/**
 * The type and size of a PNG, JPEG or WebP file, read as strictly as browsers do: a script could build a file that other
 * readers find small. `undefined` for all other files.
 */
export function readPicture(file: Buffer): Picture | undefined {
  const has = (text: string, at = 0) => file.toString("latin1", at, at + text.length) === text;
  try {
    if (has("\x89PNG\r\n\x1a\n") && has("IHDR", 12)) {
      return { type: "image/png", width: file.readUInt32BE(16), height: file.readUInt32BE(20) };
    }
    if (has("\xff\xd8")) return readJpeg(file);
    return has("RIFF") && has("WEBP", 8) ? readWebp(file) : undefined;
  } catch {
    // The file ends too early.
    return undefined;
  }
}

/** Each segment has a marker and its length. The one that begins the picture has the size. */
function readJpeg(file: Buffer): Picture | undefined {
  for (let at = 2; file.readUInt8(at) === 0xff; at += 2 + file.readUInt16BE(at + 2)) {
    // Any number of these bytes may come before a marker.
    while (file.readUInt8(at + 1) === 0xff) at += 1;
    const marker = file.readUInt8(at + 1);
    if (marker < 0xc0 || (marker >= 0xd0 && marker <= 0xda)) return undefined;
    if (marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)) {
      return { type: "image/jpeg", width: file.readUInt16BE(at + 7), height: file.readUInt16BE(at + 5) };
    }
  }
  return undefined;
}

function readWebp(file: Buffer): Picture | undefined {
  const type = "image/webp";
  switch (file.toString("latin1", 12, 16)) {
    case "VP8 ":
      return { type, width: file.readUInt16LE(26) & 0x3fff, height: file.readUInt16LE(28) & 0x3fff };
    case "VP8L": {
      const size = file.readUInt32LE(21);
      return { type, width: (size & 0x3fff) + 1, height: ((size >> 14) & 0x3fff) + 1 };
    }
    case "VP8X":
      return { type, width: file.readUIntLE(24, 3) + 1, height: file.readUIntLE(27, 3) + 1 };
  }
  return undefined;
}
