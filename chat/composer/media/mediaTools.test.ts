import { expect, it, vi } from 'vitest';
import { pickFromAlbum } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { enterAs } from '@/tests/enterAs';
import { mediaTools } from './mediaTools';
import { sendFiles } from './sendMedia';

vi.mock('@/platform/media/pickers');
vi.mock('./sendMedia');

it.each([
  ['the one who chose them', 'maya', 1],
  ['nobody who signs in meanwhile', 'leo', 0],
])('pictures that take long to prepare are sent by %s', async (_who, present, times) => {
  enterAs('maya');
  let prepare: (files: PickedFile[]) => void = () => {};
  vi.mocked(pickFromAlbum).mockReturnValue(new Promise((resolve) => (prepare = resolve)));
  vi.mocked(sendFiles).mockClear();
  mediaTools
    .find(({ name }) => name === 'album')
    ?.use({ conversationID: 'C2Cwen', isGroup: false });
  enterAs(present);
  prepare([]);
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(sendFiles).toHaveBeenCalledTimes(times);
});
