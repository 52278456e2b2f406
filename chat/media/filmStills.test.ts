// @vitest-environment node
import { beforeEach, expect, it, vi } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import type { AuthData } from '@/foundation/session/session.types';
import { deviceFiles } from '@/platform/files/deviceFiles';
import { cachePathForRequest, MEDIA_FOLDER } from './cachedFiles';
import { filmStills, findStill } from './filmStills';

let making = 0;
const withMediaFacts = vi.hoisted(() => vi.fn());
vi.mock('@/platform/im/engine', () => ({ TUIChatEngine: { getMyUserID: () => 'maya' } }));
vi.mock('@/platform/media/pickers', () => ({ withMediaFacts }));

const film = (messageID: string) => ({ messageID, url: `https://films.example/${messageID}.mp4` });
const download = ({ messageID, url }: ReturnType<typeof film>) => {
  const request = { sourceUri: url, kind: 'video', messageId: messageID } as const;
  return deviceFiles.write(cachePathForRequest(request), 'film');
};

beforeEach(() => {
  currentAuthRef.current = { im: { userId: 'maya' } } as AuthData;
  notifySessionObservers(currentAuthRef.current, 'changed');
  withMediaFacts.mockReset().mockImplementation(async () => {
    expect((making += 1)).toBe(1);
    await new Promise((resolve) => setTimeout(resolve, 5));
    making -= 1;
    return { snapshotPath: URL.createObjectURL(new Blob(['frame'])) };
  });
});

it('films without a poster show their first frame once they are here, made once and one by one', async () => {
  const [one, other, absent] = [film('a'), film('b'), film('c')];
  await Promise.all([download(one), download(other)]);
  await Promise.all([one, other, absent, one].map(findStill));
  const { a = '', b, c } = Object.fromEntries(filmStills.get());
  expect(await (await fetch(a)).text()).toBe('frame');
  expect([b, c]).toEqual([expect.stringMatching(/^blob:/), undefined]);
  expect(withMediaFacts).toHaveBeenCalledTimes(2);

  await deviceFiles.remove(MEDIA_FOLDER);
  await findStill(one);
  expect(filmStills.get().get('a')).toBeUndefined();
});

it('a film that this device can not read is tried once', async () => {
  withMediaFacts.mockReset().mockResolvedValue({});
  await download(film('d'));
  await findStill(film('d'));
  await findStill(film('d'));
  expect(withMediaFacts).toHaveBeenCalledOnce();
});
