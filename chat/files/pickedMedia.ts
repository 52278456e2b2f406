import type { SourceFile } from '@/platform/im/models/sourceFile';
import { getAttachmentExtension } from './fileNames';

const VIDEO_NAME = /\.(mp4|mov|m4v|avi|mkv|webm)(?=[?#&\s]|$)/i;

/** Whether a file from the album is a video; not every phone tells its type. */
export function isImagePickerVideoAsset({ type, duration, fileName, uri }: SourceFile): boolean {
  if (/^video\//i.test(type ?? '')) return true;
  if (/^image\//i.test(type ?? '')) return false;
  return Number(duration) > 0 || VIDEO_NAME.test(`${fileName ?? ''} ${uri}`);
}

/** Files that a chat shows as a picture or video, by extension. */
const MEDIA: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  m4v: 'video/x-m4v',
  webm: 'video/webm',
  avi: 'video/x-msvideo',
  mkv: 'video/x-matroska',
};
const known = new Set(Object.values(MEDIA));

export interface DocumentMedia {
  kind: 'image' | 'video' | 'file';
  mime: string;
}

/** How a document that the user picked is sent. */
export function classifyDocumentMedia({ name, type }: SourceFile): DocumentMedia {
  const ending = getAttachmentExtension(name ?? '');
  const mime = (type ?? '').split(';', 1)[0]?.trim().toLowerCase() ?? '';
  // SVG files can carry scripts, so they are never shown as a picture.
  if (/^svgz?$/.test(ending) || mime === 'image/svg+xml') return { kind: 'file', mime };
  const media = known.has(mime) ? mime : MEDIA[ending];
  if (!media) return { kind: 'file', mime };
  return { kind: media.startsWith('image/') ? 'image' : 'video', mime: media };
}
