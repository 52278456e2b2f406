/*
 * Reads the file into a blob and downloads it under its name by clicking a link that is never put
 * on the page; the same blob tells its size.
 */
import type { OpenFile } from './openFile.types';

const bytesOf = async (uri: string) => (await fetch(uri)).blob();

export const openFile: OpenFile = async (uri, { name }) => {
  const address = URL.createObjectURL(await bytesOf(uri));
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
  // The browser reads the address after this turn.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
  return 'saved';
};

export const sizeOfFile = async (uri: string): Promise<number> => (await bytesOf(uri)).size;
