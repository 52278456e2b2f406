import { createAccountStore } from '@/foundation/session/perAccount';
import { isSilent } from '@/platform/im/engine/conversationModel';
import type { Conversation } from '@/platform/im/models/conversations';

/** How long the user's own choice counts before the service must have confirmed it. */
const CHOICE_LASTS_MS = 15_000;

interface Choice {
  muted: boolean;
  expiresAt: number;
}

/** Mutes and unmutes that are still on their way, by conversation; rows that watch it redraw at once. */
export const muteChoices = createAccountStore<Readonly<Record<string, Choice | undefined>>>({});

export function setRuntimeConversationMute(
  conversationID: string,
  muted: boolean,
  now = Date.now(),
): void {
  if (!conversationID) return;
  const choice = { muted, expiresAt: now + CHOICE_LASTS_MS };
  muteChoices.set((choices) => ({ ...choices, [conversationID]: choice }));
}

export function clearRuntimeConversationMute(conversationID: string): void {
  muteChoices.set((choices) => ({ ...choices, [conversationID]: undefined }));
}

/** The one test of whether a conversation is muted, for rows, tones and settings alike. */
export function isConversationMuted(
  conversationID: string,
  conversations: readonly Pick<Conversation, 'conversationID' | 'messageRemindType' | 'isMuted'>[],
  now = Date.now(),
): boolean {
  const choice = muteChoices.get()[conversationID];
  if (choice && choice.expiresAt > now) return choice.muted;
  const conversation = conversations.find((one) => one.conversationID === conversationID);
  return conversation !== undefined && isSilent(conversation);
}
