export interface FileFacts {
  path: string;
  /** Bytes. */
  size: number;
  /** Milliseconds since the epoch. */
  modifiedAt: number;
}

export interface Download {
  url: string;
  to: string;
  timeoutMs: number;
  /** Both in bytes; `total` is 0 while it is unknown. */
  onProgress?(received: number, total: number): void;
}

/**
 * The app's own files on this device. Paths begin with `cacheFolder` and join names with "/".
 * Folders come and go with the files in them. Every operation may fail.
 */
export interface DeviceFiles {
  /** Ends in "/". The system may empty it when space runs out. */
  readonly cacheFolder: string;
  find(path: string): Promise<FileFacts | undefined>;
  /** All files in the folder and the folders below it; empty when it doesn't exist. */
  filesIn(folder: string): Promise<FileFacts[]>;
  /** The names of the folders right below. */
  foldersIn(folder: string): Promise<string[]>;
  readText(path: string): Promise<string>;
  write(path: string, content: string | Uint8Array<ArrayBuffer>): Promise<void>;
  /** Replaces a file at `to`. */
  move(from: string, to: string): Promise<void>;
  /** Takes over a file that another part of the system has made for us, at an address for views and players. */
  adopt(address: string, to: string): Promise<void>;
  /** A file, or a folder with everything in it; nothing happens when it is not there. */
  remove(path: string): Promise<void>;
  /** Streams an answer into a file; fails for any other status than success. */
  download(download: Download): Promise<void>;
  /** The address of the file for views and players. */
  addressOf(path: string): Promise<string>;
}
