import { TYPES } from './constants';

/** Of a group, not of two people. */
export const isGroupConversation = (conversationID: string): boolean =>
  conversationID.startsWith(TYPES.CONV_GROUP);

/** Whom or which group a conversation is with. Ids may begin with these letters in small. */
export const peerOf = (conversationID: string): string =>
  conversationID.replace(/^(C2C|GROUP)/, '');

export const toConversationID = (peer: string, isGroup: boolean): string =>
  (isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C) + peer;
