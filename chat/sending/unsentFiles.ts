import { deviceFiles } from '@/platform/files/deviceFiles';
import type { IMMessage } from '@/platform/im/models/messages';

/** The fields of a message that name files of this device. */
const PARTS = ['uri', 'snapshotPath'] as const;
const COPY_MS = 60_000;

const folderOf = (owner: string) => `${deviceFiles.cacheFolder}vorna-unsent/${owner}/`;
const nameOf = ({ ID }: IMMessage) => encodeURIComponent(ID);

/** A browser forgets the files that a page was given when the page goes; a phone has them still. */
function passingFiles(owner: string, message: IMMessage) {
  return PARTS.flatMap((part) => {
    const address = message.localFile?.[part];
    if (!address?.startsWith('blob:')) return [];
    return [{ address, path: `${folderOf(owner)}${nameOf(message)}/${part}` }];
  });
}

export async function keepUnsentFiles(owner: string, message: IMMessage): Promise<void> {
  for (const { address, path } of passingFiles(owner, message)) {
    await deviceFiles.download({ url: address, to: path, timeoutMs: COPY_MS });
  }
}

/** The message with addresses that hold now; fails when there is nothing left to send. */
export async function withUnsentFiles(owner: string, message: IMMessage): Promise<IMMessage> {
  const files = passingFiles(owner, message);
  if (files.length === 0) return message;
  let text = JSON.stringify(message);
  for (const { address, path } of files) {
    text = text.replaceAll(address, await deviceFiles.addressOf(path));
  }
  return JSON.parse(text) as IMMessage;
}

/** Screens may show a delivered file from here until the session ends: that and the next start tidy up. */
export async function dropSentFiles(
  owner: string,
  unsent: () => readonly IMMessage[] | Promise<readonly IMMessage[]>,
): Promise<void> {
  const folder = folderOf(owner);
  const kept = await deviceFiles.foldersIn(folder);
  // Asked last: a message is noted before its files are copied.
  const wanted = new Set((await unsent()).map(nameOf));
  for (const name of kept) if (!wanted.has(name)) await deviceFiles.remove(`${folder}${name}`);
}
