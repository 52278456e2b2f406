import { scanFromURLAsync } from 'expo-camera';
import { launchImageLibraryAsync } from 'expo-image-picker';
import { encodeQR } from 'qr';
import { expect, it, onTestFinished, vi } from 'vitest';
import type * as ReaderModule from './codeReader';
import type * as PickersModule from './pickers';

vi.mock('expo-camera', () => ({ scanFromURLAsync: vi.fn() }));
vi.mock('expo-image-picker', () => ({ launchImageLibraryAsync: vi.fn() }));
vi.mock('expo-audio', () => ({}));
vi.mock('expo-document-picker', () => ({}));
vi.mock('expo-media-library', () => ({}));
vi.mock('expo-video-thumbnails', () => ({}));
const { redrawPicture, pixelsOf, remove } = vi.hoisted(() => ({
  redrawPicture: vi.fn(),
  pixelsOf: vi.fn(),
  remove: vi.fn(async () => undefined),
}));
vi.mock('@/platform/config/nativeMethods', () => ({
  nativeMethod: (name: string) => ({ redrawPicture, pixelsOf })[name],
}));
vi.mock('@/platform/files/deviceFiles', () => ({ deviceFiles: { cacheFolder: 'cache/', remove } }));

// Their forms for phones, which the tests' browser would not choose.
const { pickFromAlbum } = await vi.importActual<typeof PickersModule>('./pickers.ts');
const { decodeQrFromAlbumSelection } =
  await vi.importActual<typeof ReaderModule>('./codeReader.ts');

const SMALLER = { edge: 2048, quality: 0.8 };
const DRAWN = { uri: 'drawn', type: 'image/jpeg', fileSize: 9, width: 4, height: 3 };

it.each([
  ['a large photo', 'image/jpeg', SMALLER, async () => DRAWN, 'drawn', 'sea.jpeg'],
  ['a form that few can show', 'image/heic', undefined, async () => DRAWN, 'drawn', 'sea.jpg'],
  ['one that goes as it is', 'image/jpeg', undefined, async () => DRAWN, 'chosen', 'sea.jpeg'],
  ['one that is small', 'image/jpeg', SMALLER, async () => null, 'chosen', 'sea.jpeg'],
  ['a broken one', 'image/jpeg', SMALLER, () => Promise.reject(Error()), 'chosen', 'sea.jpeg'],
])('a phone gives out %s', async (_what, mimeType, smaller, redraw, uri, fileName) => {
  redrawPicture.mockImplementation(redraw);
  const asset = { uri: 'chosen', width: 8000, height: 6000, mimeType, fileName: 'sea.jpeg' };
  vi.mocked(launchImageLibraryAsync).mockResolvedValue({ canceled: false, assets: [asset] });
  const [picked] = await pickFromAlbum({ kinds: ['image'], most: 1, smaller });
  expect(picked).toMatchObject({ uri, fileName });
});

it.each([
  ['light codes on dark ground', 'inverted, null'],
  ['small codes in the middle', 'upright, 0.72'],
  ['small light ones', 'inverted, 0.72'],
])('a phone reads %s from the album', async (_what, readable) => {
  redrawPicture.mockImplementation(async (_uri, _longest, _quality, isInverted, centre) =>
    isInverted || centre ? { uri: `${isInverted ? 'inverted' : 'upright'}, ${centre}` } : null,
  );
  vi.mocked(scanFromURLAsync).mockImplementation(async (uri) =>
    uri === readable ? [{ data: 'vorna://u/maya' } as never] : [],
  );
  expect(await decodeQrFromAlbumSelection('picture')).toBe('vorna://u/maya');
});

it('a phone reads from its pixels what the first reader misses, and keeps none of the pictures', async () => {
  const code = encodeQR('vorna://u/maya', 'raw', { scale: 4 });
  const side = code.length;
  // As the phone inverts it: the dark squares are light.
  const pixels = code.flat().flatMap((isDark) => [...Array(3).fill(isDark ? 255 : 0), 255]);
  pixelsOf.mockImplementation(
    async (uri) => new Uint8Array(uri === '1200, 0.72' ? pixels : [0, 0, 0, 255]),
  );
  redrawPicture.mockImplementation(async (_uri, longest, _quality, _isInverted, centre) => ({
    uri: `${longest}, ${centre}`,
    ...(centre ? { width: side, height: side } : { width: 1, height: 1 }),
  }));
  // It finds nothing, and then never answers; on a phone that lacks it, it fails at once.
  vi.mocked(scanFromURLAsync)
    .mockReturnValue(new Promise(() => undefined))
    .mockResolvedValueOnce([]);
  remove.mockClear();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const text = decodeQrFromAlbumSelection('cache/picked');
  await vi.advanceTimersByTimeAsync(6000);
  expect(await text).toBe('vorna://u/maya');
  const drawn = ['3000, undefined', '3000, null'];
  expect(remove.mock.calls.flat()).toEqual(['cache/picked', ...drawn, '1200, null', '1200, 0.72']);
});
