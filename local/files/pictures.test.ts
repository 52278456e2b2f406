import { expect, it } from 'vitest';
import { pointsOf } from './pictures';

const bytes = (...parts: (string | number[])[]) =>
  Buffer.concat([
    ...parts.map((part) =>
      typeof part === 'string' ? Buffer.from(part, 'latin1') : Buffer.from(part),
    ),
    Buffer.alloc(32),
  ]);

it.each([
  [
    'a JPEG behind its notes',
    bytes([0xff, 0xd8, 0xff, 0xe1, 0, 4, 1, 2, 0xff, 0xc2, 0, 17, 8, 0, 30, 0, 40]),
    1200,
  ],
  [
    'a GIF',
    bytes('GIF89a', [40, 0, 30, 0, 0, 0, 0, 0x21, 0xfe, 1, 9, 0, 0x2c, 0, 0, 0, 0, 9, 0, 9, 0]),
    1200,
  ],
  [
    'a GIF whose first frame is larger than itself',
    bytes('GIF89a', [1, 0, 1, 0, 0x80, 0, 0, 0, 0, 0, 0, 0, 0, 0x2c, 0, 0, 0, 0, 40, 0, 30, 0]),
    1200,
  ],
  [
    'a BMP upside down',
    bytes('BM', Array(12).fill(0), [40, 0, 0, 0, 40, 0, 0, 0], [226, 255, 255, 255]),
    1200,
  ],
  [
    'an AVIF of several parts',
    bytes(
      [0, 0, 0, 24],
      'ftypmif1',
      [0, 0, 0, 0],
      'mif1avif',
      'ispe',
      [0, 0, 0, 0, 0, 0, 0, 9, 0, 0, 0, 9],
      'ispe',
      [0, 0, 0, 0, 0, 0, 0, 40, 0, 0, 0, 30],
    ),
    1200,
  ],
  [
    'a WebP with features',
    bytes('RIFF----WEBPVP8X', [10, 0, 0, 0, 0, 0, 0, 0, 39, 0, 0, 29, 0, 0]),
    1200,
  ],
  ['a lossless WebP', bytes('RIFF----WEBPVP8L', [0, 0, 0, 0, 0x2f, 39, 0x40, 7, 0]), 1200],
  [
    'a plain WebP',
    bytes('RIFF----WEBPVP8 ', [0, 0, 0, 0, 0, 0, 0, 0x9d, 1, 0x2a, 40, 0, 30, 0]),
    1200,
  ],
  ['a text', bytes('Dear all, this is no picture'), 0],
])('knows how many points %s has', (_what, file, points) => {
  expect(pointsOf(file)).toBe(points);
});
