import { expect, it } from 'vitest';
import { t } from '@/foundation/i18n/texts';
import type { IMMessage } from '@/platform/im/models/messages';
import { parseChatFileMessage } from './chatFilePayload';
import { downloadedPart } from './downloadedPart';
import { getChatFileKind, getMimeType, sanitizeFileName } from './fileNames';
import { formatAttachmentSize } from './fileSize';
import { classifyDocumentMedia, isImagePickerVideoAsset } from './pickedMedia';
import { transferProgress } from './transferProgress';

it.each([
  ['report.PDF', 'pdf', 'application/pdf'],
  ['table.xlsx?token=a.b', 'xlsx', getMimeType('a.xlsx')],
  ['archive.tar.gz', 'system', 'application/gzip'],
  ['notes.md', 'text', 'text/plain'],
  ['trailing.', 'system', 'application/octet-stream'],
  ['none', 'system', 'application/octet-stream'],
])('knows what to do with %s', (name, kind, type) => {
  expect([getChatFileKind(name), getMimeType(name)]).toEqual([kind, type]);
});

it.each([
  [1023, '1023 B'],
  [1536, '1.50 KB'],
  [1048575, '1024.00 KB'],
  [1048576, '1.00 MB'],
  [0, '0 B'],
  [0.5, '1 B'],
  ['2.5mb', '2.5 MB'],
  [-1, ''],
  ['abc', ''],
  [undefined, ''],
])('writes the size %s as "%s"', (size, text) => {
  expect(formatAttachmentSize(size)).toBe(text);
});

it('says how much of a download is here', () => {
  expect(downloadedPart(1536, 1_048_576)).toEqual({ percent: 0, text: '1.5 KB / 1.0 MB · 0%' });
  expect(downloadedPart(512, 512)?.text).toBe('512 B / 512 B · 100%');
  expect(downloadedPart(1536, 0)).toBeUndefined();
});

it('makes names safe', () => {
  expect([sanitizeFileName('a/b:c?.txt'), sanitizeFileName('  ')]).toEqual(['a_b_c_.txt', 'file']);
});

it.each([
  [{ name: 'clip.MOV' }, { kind: 'video', mime: 'video/quicktime' }],
  [
    { name: 'a.png', type: 'image/svg+xml; x' },
    { kind: 'file', mime: 'image/svg+xml' },
  ],
  [
    { name: 'a.bin', type: 'image/JPEG' },
    { kind: 'image', mime: 'image/jpeg' },
  ],
  [
    { name: 'a.pdf', type: 'application/pdf' },
    { kind: 'file', mime: 'application/pdf' },
  ],
])('sends %o as it is', (file, media) => {
  expect(classifyDocumentMedia({ uri: 'blob:1', ...file })).toEqual(media);
});

it.each([
  [{ type: 'image/png', duration: 5 }, false],
  [{ duration: 5 }, true],
  [{ fileName: 'a.mp4?x' }, true],
  [{ fileName: 'a.mp4x' }, false],
])('tells films from pictures: %o', (asset, isVideo) => {
  expect(isImagePickerVideoAsset({ uri: 'file:///x', ...asset })).toBe(isVideo);
});

it('never takes a path on this device out of a message', () => {
  const message = (fields: object, fileUrl: string) =>
    ({
      ID: 'm1',
      type: 'TIMFileElem',
      payload: { fileName: 'a.txt', fileUrl, fileSize: 3 },
      ...fields,
    }) as IMMessage;
  const localFile = { uri: 'file:///data/secret' };
  const received = parseChatFileMessage(message({ flow: 'in', localFile }, 'file:///data/secret'));
  expect(received).toMatchObject({ name: 'a.txt', url: '', localUri: undefined });
  const own = parseChatFileMessage(message({ flow: 'out', localFile }, 'https://a/b'));
  expect(own).toMatchObject({ url: 'https://a/b', localUri: localFile.uri });
});

it.each([
  ['downloading', 999, 1000, 'Downloading 99%', 99],
  ['downloading', 1258291, 0, 'Downloading… 1.20 MB', undefined],
  ['completed', 10, 10, 'Downloaded. Tap to open', 100],
  ['failed', 5, 10, 'Download failed. Tap to retry', 50],
] as const)('says of a file %s', (status, receivedBytes, totalBytes, text, percent) => {
  expect(transferProgress({ status, receivedBytes, totalBytes }, t)).toEqual({ text, percent });
});
