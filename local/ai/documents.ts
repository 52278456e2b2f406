import { fork } from 'node:child_process';
import { createConcurrencyLimit } from '@/local/api/concurrencyLimit';
import { createCallerLimit } from '@/local/api/turns';
import type { FileStore } from '@/local/files/fileStore';
import type { Attachment, Message } from './protocol';

export const LARGEST_ATTACHMENT = 10 * 1024 * 1024;
/** As much of a document as a question takes along. */
const LONGEST_DOCUMENT = 40_000;
/** Computing time for reading a file. A busy machine may take longer, up to `PATIENCE_MS`. */
const MOST_WORK_MS = 15_000;
const PATIENCE_MS = 60_000;
/** Bytes of memory for reading a file, with all that it unpacks. */
const MOST_MEMORY = 512 * 1024 * 1024;
/** Files read at once: many would take all memory and, each for itself, too long. */
const inTurn = createConcurrencyLimit(3);
/** Each of them may take all of `PATIENCE_MS`: one person leaves the other places to others. */
const oneByOne = createCallerLimit(1);

export interface ReadDocument {
  name: string;
  /** Only known of PDF files. */
  pageCount?: number;
  /** Empty when nothing could be read, as in a scanned page. */
  text: string;
}

const isPicture = ({ contentType }: Attachment) => contentType.startsWith('image/');
export const picturesOf = ({ experimental_attachments: all }: Message) => all.filter(isPicture);
export const documentsOf = ({ experimental_attachments: all }: Message) =>
  all.filter((one) => !isPicture(one));

function readPdf(bytes: Buffer): Promise<{ pageCount: number; text: string }> {
  return new Promise((resolve, reject) => {
    // Without the TypeScript loader of the services, which the reader doesn't need.
    const reader = fork(new URL('./readPdf.mjs', import.meta.url), {
      execArgv: [],
      serialization: 'advanced',
    });
    const timer = setTimeout(() => end(new Error('This file takes too long')), PATIENCE_MS);
    const end = (failure: Error) => {
      clearTimeout(timer);
      reader.kill('SIGKILL');
      reject(failure);
    };
    reader.once('message', (read: { pageCount: number; text: string }) => {
      clearTimeout(timer);
      resolve(read);
    });
    reader.once('error', end);
    reader.once('exit', () => end(new Error('This file can’t be read')));
    const limits = { longest: LONGEST_DOCUMENT, mostMemory: MOST_MEMORY, mostWorkMs: MOST_WORK_MS };
    reader.send({ bytes, ...limits }, (error) => {
      if (error) end(error);
    });
  });
}

/** The text of an attached document; empty if it isn't on this machine or can't be read. */
export async function readDocument(
  files: FileStore,
  document: Attachment,
  asker: string,
): Promise<ReadDocument> {
  const { url, name, contentType } = document;
  try {
    const bytes = await files.read(url, LARGEST_ATTACHMENT);
    if (!bytes) return { name, text: '' };
    const isPdf = contentType === 'application/pdf' || /\.pdf$/i.test(name);
    if (isPdf) {
      const read = () => inTurn(() => readPdf(bytes), asker);
      return { name, ...(await oneByOne(asker, read)) };
    }
    return { name, text: new TextDecoder().decode(bytes).slice(0, LONGEST_DOCUMENT) };
  } catch (error) {
    console.warn('[ai] a document was not read', error);
    return { name, text: '' };
  }
}

/** A picture as a data URL, in which models take it; none if the file is gone. */
export async function pictureData(files: FileStore, picture: Attachment): Promise<string[]> {
  const bytes = await files.read(picture.url, LARGEST_ATTACHMENT).catch(() => undefined);
  return bytes ? [`data:${picture.contentType};base64,${bytes.toString('base64')}`] : [];
}
