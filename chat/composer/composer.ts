import { navigateToAiAssistant } from '@/chat/core/navigateToAiAssistant';
import { createStore, type Store } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { senderNameOf } from '@/foundation/people/shownNick';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { isGroupConversation } from '@/platform/im/conversationIds';
import { hasTrailingCompletedAiMention, stripAiMentions } from './mentions/aiMention';
import {
  removeMentionTokenForSingleCharacterDeletion,
  shouldSuppressStaleMentionDeletionValue,
  withMention,
  type MentionTarget,
  type StaleMentionDeletionGuard,
} from './mentions/mentions';

export interface ComposerState {
  text: string;
  /** Everybody mentioned since the field was empty; only those whose name still stands in the text are notified. */
  mentions: readonly MentionTarget[];
  /** The message that is being answered. */
  replyTo: ChatMessage | null;
  mode: 'text' | 'voice';
  /** The panel that is open below the field. */
  panel: 'emoji' | 'tools' | null;
  /** The text at which the user closed the list of names; it opens again when the text changes. */
  mentionsClosedAt: string | null;
  /** The field takes the keyboard as soon as it can. */
  wantsFocus: boolean;
}

const EMPTY: ComposerState = {
  text: '',
  mentions: [],
  replyTo: null,
  mode: 'text',
  panel: null,
  mentionsClosedAt: null,
  wantsFocus: false,
};

/** The state of a field that is ready for typing. */
export const WRITING = { mode: 'text', panel: null, wantsFocus: true } as const;

/** How long a phone's field may go on reporting a text that was replaced. */
const STALE_MS = 600;

/** The draft of one conversation, with its mentions and quoted message. It is kept when the user leaves. */
export interface Composer {
  readonly conversationID: string;
  readonly isGroup: boolean;
  readonly state: Store<ComposerState>;
  change(change: Partial<ComposerState>): void;
  /** Every change of the field runs through here. */
  handleComposerTextChange(text: string): void;
  mention(target: MentionTarget): void;
  startReply(message: ChatMessage): void;
  clearReply(): void;
  /** Puts a text that was sent back into the field, behind the draft. */
  reEdit(text: string, named?: readonly string[]): void;
  /** Leaves the field empty, as after a send. */
  clear(): void;
}

export function createComposer(conversationID: string): Composer {
  const state = createStore(EMPTY);
  let guard: StaleMentionDeletionGuard | undefined;
  /** Everybody who was mentioned here before, by their ids. */
  const known = new Map<string, MentionTarget>();

  const change = (next: Partial<ComposerState>) =>
    state.set((current) => ({ ...current, ...next }));
  return {
    conversationID,
    isGroup: isGroupConversation(conversationID),
    state,
    change,
    handleComposerTextChange(text) {
      const { text: previous, mentions } = state.get();
      // A new "@" right behind the remaining text was typed by the user; a stale text goes on after its "@".
      const isNewMention = text === `${guard?.replacementText}@`;
      if (guard && !isNewMention && shouldSuppressStaleMentionDeletionValue(text, guard)) {
        // A new state, so that the field is drawn with the right text again.
        return change({ text: guard.replacementText });
      }
      guard = undefined;
      if (hasTrailingCompletedAiMention(text)) {
        const draftPrompt = stripAiMentions(text);
        change({ text: draftPrompt, mentions: [] });
        navigateToAiAssistant({ draftPrompt });
        return;
      }
      const removed = removeMentionTokenForSingleCharacterDeletion(previous, text, mentions);
      if (removed) {
        const { nextText, userID } = removed;
        guard = {
          expiresAt: Date.now() + STALE_MS,
          replacementText: nextText,
          staleText: previous,
        };
        // The same person may be mentioned twice.
        const gone = mentions.findIndex((mention) => mention.userID === userID);
        const left = mentions.filter((_mention, at) => at !== gone);
        return change({ text: nextText, mentions: left });
      }
      change({ text, mentions: text === '' ? [] : mentions });
    },
    mention(target) {
      known.set(target.userID, target);
      const { text, mentions } = state.get();
      change({
        ...WRITING,
        text: withMention(text, target.displayName),
        mentions: [...mentions, target],
      });
    },
    startReply(message) {
      const { text, mentions } = state.get();
      const author = authorOf(message);
      const prefix = `@${author.displayName} `;
      const isNamed = message.flow === 'out' || text.startsWith(prefix);
      known.set(author.userID, author);
      change({
        ...WRITING,
        replyTo: message,
        text: isNamed ? text : prefix + text,
        mentions: isNamed ? mentions : [author, ...mentions],
      });
    },
    clearReply() {
      const { replyTo, text } = state.get();
      const isUntouched = replyTo && text === `@${authorOf(replyTo).displayName} `;
      change({ replyTo: null, ...(isUntouched && { text: '', mentions: [] }) });
    },
    reEdit(again, named = []) {
      const { text, mentions } = state.get();
      const isThere = text.endsWith(again);
      change({
        ...WRITING,
        text: isThere ? text : [text.trimEnd(), again].filter(Boolean).join('\n'),
        mentions: isThere ? mentions : [...mentions, ...named.flatMap((id) => known.get(id) ?? [])],
      });
    },
    clear() {
      guard = undefined;
      change({ text: '', mentions: [], replyTo: null });
    },
  };
}

const authorOf = (message: ChatMessage): MentionTarget => ({
  userID: message.from.trim(),
  displayName: senderNameOf(message, t).trim(),
});
