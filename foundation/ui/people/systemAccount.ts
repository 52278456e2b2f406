/** The account through which Vorna itself writes to people. */
export const SYSTEM_IM_USER_ID = 'administrator';

/** Takes a user's id as well as the id of a conversation with them. */
export function isSystemImAccount(id: string | null | undefined): boolean {
  return id?.replace(/^C2C/i, '') === SYSTEM_IM_USER_ID;
}
