import { ChatError } from './chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import type { UploadedFile } from '@/platform/im/protocol';

/** Reads the service's answer to an upload. */
export function uploadAnswer(status: number, body: string): UploadedFile {
  if (status === 200 || status === 201) {
    const answer: unknown = JSON.parse(body);
    if (answer instanceof Object && 'url' in answer) return answer as UploadedFile;
  }
  throw new ChatError(status || ERROR_CODE.OFFLINE, 'The file could not be sent');
}
