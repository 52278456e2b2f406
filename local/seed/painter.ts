import { deflateSync } from 'node:zlib';

type Colour = readonly [r: number, g: number, b: number];

function colour(hex: string): Colour {
  const value = Number.parseInt(hex.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

const mix = (a: Colour, b: Colour, share: number): Colour => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];

/** A picture as a rule: the colour at each point, both coordinates from 0 to 1. */
export type Picture = (x: number, y: number) => Colour;

/** 0 outside, 1 inside, soft over the width of a pixel or so. */
const edge = (distance: number, softness: number) =>
  Math.min(1, Math.max(0, 0.5 - distance / softness));

/** A head and shoulders before a soft gradient. */
export function portrait(from: string, to: string, tilt: number): Picture {
  const [top, bottom] = [colour(from), colour(to)];
  const skin = mix(top, [255, 255, 255], 0.78);
  const clothes = mix(bottom, [20, 24, 40], 0.35);
  return (x, y) => {
    const ground = mix(top, bottom, Math.min(1, y * 0.8 + x * 0.2));
    const shoulders = edge(Math.hypot((x - 0.5) / 1.15, y - 1.02) - 0.32, 0.012);
    const head = edge(Math.hypot(x - 0.5 - tilt, (y - 0.42) * 0.94) - 0.17, 0.012);
    return mix(mix(ground, clothes, shoulders), skin, head);
  };
}

/** Hills under an evening sky. `ratio` is the picture's width by its height. */
export function landscape(from: string, to: string, seed: number, ratio = 4 / 3): Picture {
  const [sky, glow] = [colour(from), colour(to)];
  const ridge = (x: number, layer: number) =>
    0.52 +
    layer * 0.13 +
    0.05 * Math.sin(x * (5 + layer * 2) + seed) +
    0.02 * Math.sin(x * (17 + layer * 5) + seed * 3);
  return (x, y) => {
    const sun = edge(
      Math.hypot((x - 0.68) * Math.max(1, ratio), (y - 0.36) / Math.min(1, ratio)) - 0.07,
      0.01,
    );
    let point = mix(mix(sky, glow, Math.min(1, y * 1.7)), [255, 244, 214], sun);
    for (const layer of [0, 1, 2]) {
      const land = mix(glow, [22, 34, 58], 0.35 + layer * 0.25);
      point = mix(point, land, edge(ridge(x, layer) - y, 0.004));
    }
    return point;
  };
}

function checksum(bytes: Buffer): number {
  let crc = ~0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit += 1) crc = crc & 1 ? (crc >>> 1) ^ 0xedb88320 : crc >>> 1;
  }
  return ~crc >>> 0;
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const framed = Buffer.alloc(body.length + 8);
  framed.writeUInt32BE(data.length, 0);
  body.copy(framed, 4);
  framed.writeUInt32BE(checksum(body), body.length + 4);
  return framed;
}

export function paintPng(picture: Picture, width: number, height: number): Buffer {
  const rows = Buffer.alloc(height * (width * 3 + 1));
  let at = 0;
  for (let y = 0; y < height; y += 1) {
    at += 1;
    for (let x = 0; x < width; x += 1) {
      const [r, g, b] = picture((x + 0.5) / width, (y + 0.5) / height);
      rows[at++] = r;
      rows[at++] = g;
      rows[at++] = b;
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
