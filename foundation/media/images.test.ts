import { beforeEach, expect, it, vi } from 'vitest';
import { saveImageToAlbum } from './images';

const album = vi.hoisted(() => ({
  mayWriteSharedStorage: vi.fn(async () => true),
  saveToAlbum: undefined as undefined | ((uri: string) => Promise<void>),
}));
vi.mock('@/platform/device/album', () => album);

beforeEach(() => void album.mayWriteSharedStorage.mockResolvedValue(true));

it.each([
  { allowed: false, save: async () => {}, code: 'permission_denied' },
  { allowed: true, save: undefined, code: 'camera_unavailable' },
  { allowed: true, save: () => Promise.reject(new Error('disk full')), code: 'save_failed' },
])('a picture that is not in the album says why: $code', async ({ allowed, save, code }) => {
  album.mayWriteSharedStorage.mockResolvedValue(allowed);
  album.saveToAlbum = save;
  await expect(saveImageToAlbum('file:///a.png')).rejects.toMatchObject({
    name: 'SaveImageError',
    code,
    message: code === 'save_failed' ? 'disk full' : code,
  });
});
