import { peerOf } from '@/platform/im/conversationIds';

/** The account through which Vorna itself writes to people. */
export const SYSTEM_IM_USER_ID = 'administrator';

/** Takes a user's id as well as the id of a conversation with them. */
export function isSystemImAccount(id: string | null | undefined): boolean {
  return peerOf(id ?? '') === SYSTEM_IM_USER_ID;
}
