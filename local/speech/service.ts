import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import { ImError } from '@/local/im/imError';
import type { Service } from '@/local/service';
import type { SpeechSettings } from '@/local/settings';
import type { WrittenVoice } from '@/platform/im/protocol';
import { recogniseEnglish } from './recogniser';

/** A voice message of a minute, in a phone's best quality, takes a third of this. */
const LARGEST_RECORDING = 3 * 1024 * 1024;
/** Recordings of one person at once, since others wait for theirs, too. */
const MOST_AT_ONCE = 3;

const question = z.object({ url: z.string().max(2000), language: z.string().max(20).optional() });
const answer = z.object({ text: z.string() });

/** Asks a service that speaks the usual speech API, and knows more languages than this machine. */
async function askService(
  recording: Buffer,
  { url, key, model }: SpeechSettings,
  language?: string,
): Promise<string> {
  const form = new FormData();
  form.set('file', new Blob([new Uint8Array(recording)]), 'voice.m4a');
  form.set('model', model);
  if (language) form.set('language', language);
  const response = await fetch(`${url}/audio/transcriptions`, {
    method: 'POST',
    body: form,
    headers: key ? { Authorization: `Bearer ${key}` } : {},
    signal: AbortSignal.timeout(60_000),
  });
  if (!response.ok) throw new Error(`The speech service answered ${response.status}`);
  return answer.parse(await response.json()).text.trim();
}

/** Writes voice messages out as text, for people with chat credentials. */
export const speech: Service = {
  register({ api }, { im, files, settings }) {
    const underWay = new Map<string, number>();
    api.post('/im/voice-to-text', async (request): Promise<WrittenVoice> => {
      const [userId = '', userSig = ''] = (request.headers.authorization ?? '')
        .replace(/^Bearer /, '')
        .split(':');
      try {
        im.authenticate({ sdkAppId: im.sdkAppId, userId, userSig });
      } catch (error) {
        throw error instanceof ImError ? new Refusal(401, error.message) : error;
      }
      const { url, language } = question.parse(request.body);
      // Only files stored here: another address could lead anywhere.
      const recording = await files.read(url, LARGEST_RECORDING);
      if (!recording) throw new Refusal(404, 'This recording is gone');
      const asked = underWay.get(userId) ?? 0;
      if (asked >= MOST_AT_ONCE) throw new Refusal(429, 'Wait for your other recordings');
      underWay.set(userId, asked + 1);
      try {
        const text = settings.speech
          ? await askService(recording, settings.speech, language)
          : await recogniseEnglish(recording);
        return { text, isEnglishOnly: !settings.speech };
      } finally {
        const left = (underWay.get(userId) ?? 1) - 1;
        if (left > 0) underWay.set(userId, left);
        else underWay.delete(userId);
      }
    });
  },
};
