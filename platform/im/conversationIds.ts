import { TYPES } from './constants';

/** Of a group, not of two people. */
export const isGroupConversation = (conversationID: string): boolean =>
  conversationID.startsWith(TYPES.CONV_GROUP);

/** The user or group id of a conversation. User ids may begin with "c2c" in small letters. */
export const peerOf = (conversationID: string): string =>
  conversationID.replace(/^(C2C|GROUP)/, '');

export const toConversationID = (peer: string, isGroup: boolean): string =>
  (isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C) + peer;
