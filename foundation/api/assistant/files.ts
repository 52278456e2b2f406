import * as z from 'zod/mini';
import { count, text } from '@/foundation/schemas/schemas';
import { appendFile } from '@/platform/files/appendFile';
import { api } from '@/foundation/api/client';
import { isWebAddress, serviceBase } from './assistantCalls';

/** A file at the assistant's service, as questions take it along. */
export interface AiChatAttachment {
  url: string;
  name: string;
  contentType: string;
  /** Bytes. */
  size?: number;
}
const UPLOAD_LIMIT_MS = 120_000;
const originOf = (address: string) => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase();

/** Whether a file can have come from the service: plain addresses only of its own, and none of this device. */
export const isServiceFile = (url: string): boolean =>
  /^https:\/\/[^\s/]/i.test(url) ||
  (isWebAddress(url) && originOf(url) === originOf(serviceBase()));

const uploaded = z.object({
  url: z.string().check(z.regex(/\S/)),
  filename: text,
  fileType: text,
  size: count,
});

interface LocalFile {
  uri: string;
  name: string;
  type: string;
  size: number;
}

export async function uploadAiChatAttachment(file: LocalFile): Promise<AiChatAttachment> {
  const form = new FormData();
  await appendFile(form, file.uri, file.name, file.type);
  const kept = await api.post('/api/nest/files/upload', form, {
    base: serviceBase(),
    read: uploaded,
    failed: 'aiAssistant.attachmentUploadFailed',
    limitMs: UPLOAD_LIMIT_MS,
  });
  return {
    url: kept.url.trim(),
    name: kept.filename || file.name,
    contentType: kept.fileType || file.type,
    size: kept.size || file.size,
  };
}
