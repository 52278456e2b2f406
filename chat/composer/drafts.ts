/*
 * Keeps an account's unsent texts between starts of the app, and checks their shape entry by entry
 * on the way out of storage. An entry without a string text is dropped alone, so one damaged draft
 * doesn't cost the others.
 */
import { isRecord } from '@/foundation/api/records';
import { accountRecord, versionedRecord } from '@/foundation/storage/storedRecord';
import type { MentionTarget } from './mentions/mentions';

export interface Draft {
  text: string;
  mentions: readonly MentionTarget[];
}

const isTarget = (value: unknown): value is MentionTarget =>
  isRecord(value) && typeof value.userID === 'string' && typeof value.displayName === 'string';

function readDraft(value: unknown): Draft | undefined {
  if (!isRecord(value) || typeof value.text !== 'string') return undefined;
  // Only the misshapen mentions are left out; the text survives even when the whole list is
  // unusable.
  const mentions = Array.isArray(value.mentions) ? value.mentions.filter(isTarget) : [];
  return { text: value.text, mentions };
}

/** An account's unsent texts by their conversations. */
export const draftsOf = accountRecord(
  'vorna_chat_drafts_v1',
  versionedRecord<{ drafts: Record<string, Draft> }>(1, ({ drafts }) => ({
    drafts: Object.fromEntries(
      Object.entries(isRecord(drafts) ? drafts : {}).flatMap(([id, value]) => {
        const draft = readDraft(value);
        return draft ? [[id, draft]] : [];
      }),
    ),
  })),
);
