import { AI_MENTION_USER_ID } from '@/foundation/ui/people/systemAccount';

export const AI_MENTION_DISPLAY_NAME = 'AI';

// An "@" after a letter or a digit belongs to an e-mail address.
const BEFORE = '(?<![A-Za-z0-9])';
const COMPLETED = /(?<!\S)@AI(?!\S)/i;
const TRAILING = new RegExp(`${BEFORE}@AI\\s+$`, 'i');
const EVERY = new RegExp(`${BEFORE}@AI(?![A-Za-z0-9_])[^\\S\\n]*`, 'gi');

export const isAiMentionUserId = (userID: unknown): boolean =>
  String(userID ?? '').trim() === AI_MENTION_USER_ID;

export const doesAiMentionMatchQuery = (query: string): boolean =>
  'ai'.startsWith(query.trim().toLowerCase());

export const hasCompletedAiMention = (text: string): boolean => COMPLETED.test(text);

/** The user has just finished writing "@AI". */
export const hasTrailingCompletedAiMention = (text: string): boolean => TRAILING.test(text);

/** The question without "@AI", its line breaks kept. */
export const stripAiMentions = (text: string): string => text.replace(EVERY, '').trim();
