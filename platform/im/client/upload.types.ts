import type { UploadedFile } from '@/platform/im/protocol';

export interface Upload {
  /** The file's address on this device. */
  uri: string;
  mimeType: string;
  /** The service's address, and what it wants to know of the sender. */
  url: string;
  authorization: string;
  /** From 0 to 1. */
  onProgress(share: number): void;
}
export type UploadFile = (upload: Upload) => Promise<UploadedFile>;
