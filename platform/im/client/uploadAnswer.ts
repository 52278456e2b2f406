import { ChatError } from './chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import type { UploadedFile } from '@/platform/im/protocol';

const UNAVAILABLE = [408, 502, 503, 504];
/** With an error text these are refusals by the service; without one they come from a proxy that can't reach it. */
const UNAVAILABLE_WITHOUT_WORDS = [403, 404];

function parse(body: string): object | undefined {
  try {
    const answer: unknown = JSON.parse(body);
    return answer instanceof Object ? answer : undefined;
  } catch {
    return undefined;
  }
}

/** Reads the service's answer to an upload. */
export function uploadAnswer(status: number, body: string): UploadedFile {
  const answer = parse(body);
  const isDone = status === 200 || status === 201;
  if (isDone && answer && 'url' in answer) return answer as UploadedFile;
  const isUnavailable =
    UNAVAILABLE.includes(status) || (!answer && UNAVAILABLE_WITHOUT_WORDS.includes(status));
  const code = isUnavailable ? ERROR_CODE.UNAVAILABLE : status || ERROR_CODE.OFFLINE;
  throw new ChatError(code, 'The file could not be sent');
}
