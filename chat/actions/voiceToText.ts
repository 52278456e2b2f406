import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { createAccountStore } from '@/foundation/session/perAccount';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { ERROR_CODE } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';

interface Transcription {
  text: string;
  isConverting: boolean;
}

/** The transcriptions of voice messages, by message id; kept until the app ends. */
export const voiceTranscriptions = createAccountStore<ReadonlyMap<string, Transcription>>(
  new Map(),
);

const setVoiceTranscription = (ID: string, transcription: Transcription) =>
  voiceTranscriptions.set((known) => new Map(known).set(ID, transcription));

const FAILURES = new Map<unknown, PlainTextKey>([
  [ERROR_CODE.VOICE_ADDRESS_MISSING, 'voiceToText.addressMissing'],
  [ERROR_CODE.VOICE_NOT_RECOGNISED, 'voiceToText.nothing'],
  [ERROR_CODE.VOICE_NOT_ENGLISH, 'voiceToText.nothingButEnglish'],
]);

/** Writes a voice message out below its bubble. One conversion of a message runs at a time. */
export async function transcribeVoiceMessage(message: ChatMessage): Promise<void> {
  const { ID } = message;
  const { text = '', isConverting = false } = voiceTranscriptions.get().get(ID) ?? {};
  if (isConverting) return;
  setVoiceTranscription(ID, { text, isConverting: true });
  const failure = alertFailure((error) => {
    const code = error instanceof Object && 'code' in error ? error.code : undefined;
    return t(FAILURES.get(code) ?? 'voiceToText.failed');
  });
  const spoken = await attempt(() => TUIChatService.convertVoiceToText(message), failure);
  // A failed conversion keeps the earlier text.
  setVoiceTranscription(ID, { text: spoken?.trim() ?? text, isConverting: false });
}
