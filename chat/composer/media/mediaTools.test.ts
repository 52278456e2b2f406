/*
 * Checks two promises of sending media: files picked under one account don't go out under another,
 * and a large batch is prepared in small groups. The pickers and the sending module are mocked, so
 * each test decides when a picker answers and counts the calls that follow.
 */
import { expect, it, vi } from 'vitest';
import { composerOf } from '@/chat/composer/composers';
import { isWholePicture, pickFromAlbum, withMediaFacts } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { enterAs } from '@/tests/enterAs';
import { mediaTools } from './mediaTools';
import type * as SendMedia from './sendMedia';
import { sendFiles } from './sendMedia';

vi.mock('@/platform/media/pickers');
vi.mock('./sendMedia');

it.each([
  ['the one who chose them', 'maya', 1],
  ['nobody who signs in meanwhile', 'leo', 0],
])('pictures that take long to prepare are sent by %s', async (_who, present, times) => {
  enterAs('maya');
  let prepare: (files: PickedFile[]) => void = () => {};
  // The promise hands its resolver to prepare at once, so the picker stays open until the test
  // calls it, after the other account has entered.
  vi.mocked(pickFromAlbum).mockReturnValue(new Promise((resolve) => (prepare = resolve)));
  vi.mocked(sendFiles).mockClear();
  mediaTools
    .find(({ name }) => name === 'album')
    ?.use({ conversationID: 'C2Cwen', isGroup: false });
  enterAs(present);
  prepare([]);
  // One turn of the timer lets the promises behind the picker settle before the calls are counted.
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(sendFiles).toHaveBeenCalledTimes(times);
});

it('of many pictures that go out together, only a few are open at a time', async () => {
  enterAs('maya');
  let open = 0;
  let most = 0;
  const look = async <T>(answer: T) => {
    most = Math.max(most, (open += 1));
    await new Promise((resolve) => setTimeout(resolve, 0));
    open -= 1;
    return answer;
  };
  vi.mocked(withMediaFacts).mockImplementation((file) => look({ ...file, width: 4, height: 3 }));
  vi.mocked(isWholePicture).mockImplementation(() => look(true));
  const photo = { uri: 'blob:sea', type: 'image/jpeg', fileName: 'sea.jpg', fileSize: 9 };
  // The real sending runs here, on top of the pickers that are still mocked.
  const real = await vi.importActual<typeof SendMedia>('./sendMedia');
  await real.sendFiles(composerOf('C2Cwen'), Array<PickedFile>(40).fill(photo));
  await vi.waitFor(() => expect(isWholePicture).toHaveBeenCalledTimes(40));
  expect(most).toBe(9);
});
