import type { SaveToAlbum } from './album.types';

export async function mayWriteSharedStorage(): Promise<boolean> {
  return true;
}

const ENDINGS: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/webm': 'webm',
};

/** A browser has no album; the picture or film lands in the user's downloads. */
export const saveToAlbum: SaveToAlbum | undefined = async (uri, { type }) => {
  const answer = await fetch(uri);
  if (!answer.ok) throw new Error(`The file can't be read (${answer.status}).`);
  const file = await answer.blob();
  const ending = ENDINGS[file.type] ?? (type === 'photo' ? 'png' : 'mp4');
  const address = URL.createObjectURL(file);
  const link = document.createElement('a');
  link.href = address;
  link.download = `vorna-${Date.now()}.${ending}`;
  link.click();
  // The browser reads the address after this turn.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
};
