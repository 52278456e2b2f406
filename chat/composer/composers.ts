import { singleFlight } from '@/foundation/flow/singleFlight';
import { withAccount } from '@/foundation/session/perAccount';
import { onForegroundChange } from '@/platform/device/appState';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { createComposer, type Composer } from './composer';
import { draftsOf, type Draft } from './drafts';
import type { MentionTarget } from './mentions/mentions';

function openComposers(me: string, isHere: () => boolean) {
  const all = new Map<string, Composer>();
  /** Drafts are saved only once the stored ones have been read. */
  let areDraftsRead = false;

  const of = (conversationID: string): Composer => {
    const composer = all.get(conversationID) ?? createComposer(conversationID);
    all.set(conversationID, composer);
    return composer;
  };

  async function restoreDrafts(): Promise<void> {
    const stored = await draftsOf(me).load();
    if (!isHere()) return;
    for (const [conversationID, draft] of Object.entries(stored?.drafts ?? {})) {
      const composer = of(conversationID);
      // A text written since the start is newer than the stored draft.
      if (composer.state.get().text === '') composer.change(draft);
    }
    areDraftsRead = true;
  }
  const whenRead = singleFlight(restoreDrafts);
  const warn = (error: unknown) => console.warn('[chat] drafts not kept', error);
  whenRead().catch(warn);

  /** Saves the drafts for the next start of the app. */
  function saveDrafts(): void {
    if (!areDraftsRead) {
      return void whenRead()
        .then(() => areDraftsRead && saveDrafts())
        .catch(warn);
    }
    const drafts: Record<string, Draft> = {};
    for (const { conversationID, state } of all.values()) {
      const { text, mentions } = state.get();
      if (text.trim() !== '') drafts[conversationID] = { text, mentions };
    }
    draftsOf(me)
      .update(() => (Object.keys(drafts).length > 0 ? { drafts } : undefined))
      .catch(warn);
  }
  return { of, saveDrafts };
}
const composers = withAccount(openComposers, ({ saveDrafts }) => saveDrafts());

export const saveDrafts = (): void => composers()?.saveDrafts();

onForegroundChange((isHere) => {
  if (!isHere) saveDrafts();
});

/**
 * The page of a chat may stay for a moment after a sign-out: its composer then belongs to no account, and isn't
 * saved.
 */
export const composerOf = (conversationID: string): Composer =>
  composers()?.of(conversationID) ?? createComposer(conversationID);

/** The composer of the open conversation. */
const openComposer = (): Composer | undefined => {
  const conversationID = TUIStore.getData(StoreName.CONV, 'currentConversationID');
  return conversationID ? composerOf(conversationID) : undefined;
};

/** Quotes a message in the composer: the next message answers it. */
export const quoteMessage = (message: ChatMessage): void =>
  composerOf(message.conversationID).startReply(message);

/** Puts a recalled text back into the field. */
export function reEditMessage(message: ChatMessage): void {
  if (message.type !== TYPES.MSG_TEXT) return;
  const text = message
    .getMessageContent()
    .text.map((piece) => (piece.name === 'text' ? piece.text : piece.emojiKey))
    .join('');
  composerOf(message.conversationID).reEdit(text, message.atUserList);
}

/** Mentions a member of the open group; false when no group is open. */
export function insertChatMention({ userID, displayName }: MentionTarget): boolean {
  const composer = openComposer();
  const id = userID.trim();
  if (!composer?.isGroup || !id) return false;
  composer.mention({ userID: id, displayName: displayName.trim() || id });
  return true;
}

/** Closes the panel below the field, as when the messages are touched. */
export function dismissChatToolbox(): void {
  const composer = openComposer();
  if (composer?.state.get().panel) composer.change({ panel: null });
}
