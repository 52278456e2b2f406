import { normalizeExternalUrl } from '@/foundation/links/externalLinks';
import { registerSessionObserver } from '@/foundation/session/sessionObservers';
import type { AuthData } from '@/foundation/session/session.types';
import { keyValue } from '@/platform/storage/keyValue';

export interface PendingInviteDeepLink {
  /** Upper case. */
  code: string;
  sourceUrl: string;
  /** Ms. */
  receivedAt: number;
}
export type InviteBindPromptState = 'pending' | 'done' | 'skipped';

const PENDING_LINK = 'vorna_pending_invite_deep_link';
const promptKey = (userKey: string) => `vorna_invite_bind_prompt:${userKey}`;
const eligibleKey = (userKey: string) => `vorna_invite_bind_eligible:${userKey}`;

/** Under which name a user's invite records are kept; "" without a user. */
export const inviteUserKey = (auth: AuthData | null): string =>
  String(auth?.user.id ?? auth?.im.userId ?? '').trim();

/** The code of an invite link: "/invite" on any host, or the host "invite" of our own links. */
export function inviteCodeOf(address: string): string | undefined {
  let url: URL;
  try {
    url = new URL(normalizeExternalUrl(address));
  } catch {
    return undefined;
  }
  // Some engines know no hosts in our own links: there "//invite" is the path.
  const isInvite =
    /^\/*invite\/*$/.test(url.pathname) || (url.protocol === 'vorna:' && url.hostname === 'invite');
  return (isInvite && url.searchParams.get('code')?.trim().toUpperCase()) || undefined;
}

const CODE = /^[A-Z0-9_-]{4,64}$/;
export const isInviteCode = (text: string): boolean => CODE.test(text);

/** A code that the user may have copied from a friend's message. */
export function parseInviteCodeFromClipboardText(text: string): string | undefined {
  const address = /\S*(?:\/invite|vorna:\/\/invite)\S*/i.exec(text)?.[0];
  const fromLink = address && inviteCodeOf(address);
  if (fromLink) return fromLink;
  const whole = text.trim().toUpperCase();
  return isInviteCode(whole) && !/^\d+$/.test(whole) ? whole : undefined;
}

export async function savePendingInviteDeepLink(
  sourceUrl: string,
): Promise<PendingInviteDeepLink | undefined> {
  const code = inviteCodeOf(sourceUrl);
  if (!code) return undefined;
  const record = { code, sourceUrl, receivedAt: Date.now() };
  await keyValue.setItem(PENDING_LINK, JSON.stringify(record));
  return record;
}

export const clearPendingInviteDeepLink = (): Promise<void> => keyValue.removeItem(PENDING_LINK);

export async function readPendingInviteDeepLink(): Promise<PendingInviteDeepLink | undefined> {
  const text = await keyValue.getItem(PENDING_LINK).catch(() => null);
  if (!text) return undefined;
  try {
    const record = JSON.parse(text) as PendingInviteDeepLink;
    if (record.code && record.sourceUrl) return record;
  } catch {
    // An unreadable record is as good as none.
  }
  await clearPendingInviteDeepLink();
  return undefined;
}

export async function readInviteBindPromptState(userKey: string): Promise<InviteBindPromptState> {
  if (!userKey) return 'done';
  const stored = await keyValue.getItem(promptKey(userKey)).catch(() => null);
  return stored === 'done' || stored === 'skipped' ? stored : 'pending';
}

async function endInvitePrompt(userKey: string, state: 'done' | 'skipped'): Promise<void> {
  if (!userKey) return;
  await keyValue
    .setItem(promptKey(userKey), state)
    .catch((error: unknown) => console.warn('[invite] answer not remembered', error));
  await keyValue.removeItem(eligibleKey(userKey));
}
export const markInviteBindPromptDone = (userKey: string) => endInvitePrompt(userKey, 'done');
export const markInviteBindPromptSkipped = (userKey: string) => endInvitePrompt(userKey, 'skipped');

export async function markInviteBindEligible(userKey: string): Promise<void> {
  const key = userKey.trim();
  if (key) await keyValue.setItem(eligibleKey(key), '1');
}

export async function readInviteBindEligible(userKey: string): Promise<boolean> {
  if (!userKey) return false;
  return (await keyValue.getItem(eligibleKey(userKey)).catch(() => null)) === '1';
}

// Whoever has just signed up may name the friend who invited them, also after a restart.
registerSessionObserver((session) => {
  if (session?.isNewUser !== true) return;
  markInviteBindEligible(inviteUserKey(session)).catch((error: unknown) =>
    console.warn('[invite] new user not remembered', error),
  );
});
