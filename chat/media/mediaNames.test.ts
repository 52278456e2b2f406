import { describe, expect, it } from 'vitest';
import {
  buildChatMediaCacheFileName,
  formatChatMediaCacheSize,
  resolveChatMediaCacheScope,
  type ChatMediaCacheRequest,
} from './mediaNames';

const image = (sourceUri: string, more?: Partial<ChatMediaCacheRequest>) =>
  buildChatMediaCacheFileName({ kind: 'image', sourceUri, ...more });

describe('the name of a media file', () => {
  it('stays the same for files that are on devices already', () => {
    expect(image(' abc ')).toBe('image-5c8b8663fb933eef.jpg');
  });

  it('depends on the query only without a message', () => {
    const [first, second] = ['https://x.y/a.png?sig=1', 'https://x.y/a.png?sig=2#top'];
    expect(image(first)).not.toBe(image(second));
    expect(image(first, { messageId: 'm1' })).toBe(image(second, { messageId: 'm1' }));
    expect(image(first, { messageId: 'm1' })).not.toBe(image(first, { messageId: 'm2' }));
  });

  it.each([
    ['the sender’s file name', 'https://x.y/a.mp3', 'voice.AMR', 'amr'],
    ['a hint in the address', 'https://x.y/a.mov?b=1#.mp4', 'recording', 'mp4'],
    ['the address', 'https://x.y/a.webp?b=.gif', undefined, 'webp'],
    ['the kind', 'https://x.y/a.abcdefghijk', '', 'jpg'],
  ])('ends as %s says', (_who, source, fileName, extension) => {
    expect(image(source, { fileName }).split('.')[1]).toBe(extension);
  });
});

it.each([
  ['maya', 'maya'],
  ['a/../b', 'a_.._b'],
  ['..', '__'],
  ['', 'anonymous'],
])('the folder of "%s" is "%s"', (user, folder) => {
  expect(resolveChatMediaCacheScope(user)).toBe(folder);
});

it.each([
  [NaN, '0 B'],
  [-5, '0 B'],
  [1023, '1023 B'],
  [1024, '1 KB'],
  [1536, '1.5 KB'],
  [10.25 * 1024, '10.3 KB'],
  [524288000, '500 MB'],
  [1.5 * 1024 ** 3, '1.5 GB'],
  [2048 * 1024 ** 3, '2048 GB'],
])('%s bytes are %s', (bytes, text) => {
  expect(formatChatMediaCacheSize(bytes)).toBe(text);
});
