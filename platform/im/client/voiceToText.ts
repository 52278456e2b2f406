import { withTimeout } from '@/foundation/flow/withTimeout';
import { ChatError } from './chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import type { WrittenVoice } from '@/platform/im/protocol';

/** The service may have to fetch its recogniser first. */
const PATIENCE_MS = 180_000;

interface VoiceQuestion {
  /** Base of the service's addresses. */
  api: string;
  userID: string;
  userSig: string;
  /** Of the recording. */
  url: string;
  language?: string;
}

const isAnswer = (value: unknown): value is WrittenVoice =>
  value instanceof Object && 'text' in value && typeof value.text === 'string';

/** The words of a voice message. Rejects when nothing was recognised, with a code that tells why. */
export async function transcribeVoice(question: VoiceQuestion): Promise<string> {
  const { api, userID, userSig, url, language } = question;
  if (!url) throw new ChatError(ERROR_CODE.VOICE_ADDRESS_MISSING, 'There is no recording');
  const asking = fetch(`${api}/im/voice-to-text`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${userID}:${userSig}` },
    body: JSON.stringify({ url, language: language || undefined }),
  });
  const response = await withTimeout(asking, PATIENCE_MS);
  const answer: unknown = response.ok ? await response.json() : undefined;
  if (!isAnswer(answer)) throw new ChatError(response.status, 'The recording was not written out');
  if (answer.text) return answer.text;
  const code = answer.isEnglishOnly
    ? ERROR_CODE.VOICE_NOT_ENGLISH
    : ERROR_CODE.VOICE_NOT_RECOGNISED;
  throw new ChatError(code, 'Nothing was recognised');
}
