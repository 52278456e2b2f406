import { Directory, File, Paths } from 'expo-file-system';
import type { DeviceFiles, FileFacts } from './deviceFiles.types';

const factsOf = (file: File): FileFacts | undefined => {
  const { exists, size = 0, modificationTime = 0 } = file.info();
  return exists ? { path: file.uri, size, modifiedAt: modificationTime } : undefined;
};

function filesBelow(folder: Directory): FileFacts[] {
  if (!folder.exists) return [];
  return folder
    .list()
    .flatMap((entry) => (entry instanceof Directory ? filesBelow(entry) : (factsOf(entry) ?? [])));
}

/** The file with its folder in place. */
function fileAt(path: string): File {
  const file = new File(path);
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  return file;
}

/** Paths are "file://" addresses, which every view and player takes as they are. */
export const deviceFiles: DeviceFiles = {
  cacheFolder: Paths.cache.uri.replace(/\/*$/, '/'),
  find: async (path) => factsOf(new File(path)),
  filesIn: async (folder) => filesBelow(new Directory(folder)),
  async foldersIn(path) {
    const folder = new Directory(path);
    if (!folder.exists) return [];
    return folder.list().flatMap((entry) => (entry instanceof Directory ? entry.name : []));
  },
  readText: async (path) => new File(path).text(),
  write: async (path, content) => fileAt(path).write(content),
  move: async (from, to) => new File(from).move(fileAt(to), { overwrite: true }),
  adopt: async (address, to) => new File(address).move(fileAt(to), { overwrite: true }),
  async remove(path) {
    const { exists, isDirectory } = Paths.info(path);
    if (exists) (isDirectory ? new Directory(path) : new File(path)).delete();
  },
  async download({ url, to, timeoutMs, onProgress }) {
    const timeout = new AbortController();
    const timer = setTimeout(() => timeout.abort(), timeoutMs);
    try {
      await File.downloadFileAsync(url, fileAt(to), {
        idempotent: true,
        signal: timeout.signal,
        onProgress: ({ bytesWritten, totalBytes }) =>
          onProgress?.(bytesWritten, Math.max(0, totalBytes)),
      });
    } finally {
      clearTimeout(timer);
    }
  },
  addressOf: async (path) => path,
};
