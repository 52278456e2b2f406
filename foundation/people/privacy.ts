import { TYPES, type AllowType } from '@/platform/im/constants';

const CHOICES = {
  whoCanMessage: ['everyone', 'friends', 'off'],
  whoCanAddFriend: ['everyone', 'card_group', 'off'],
  friendVerification: ['allow_any', 'need_confirm'],
  whoCanInviteToGroup: ['everyone', 'friends', 'off'],
} as const;

/** The privacy rules of an account: who may message, call or add them. */
export type VornaPrivacy = { [Field in keyof typeof CHOICES]: (typeof CHOICES)[Field][number] };

/** The rules of users who have chosen none, and of peers who publish none. */
export const DEFAULT_VORNA_PRIVACY: Readonly<VornaPrivacy> = {
  whoCanMessage: 'everyone',
  whoCanAddFriend: 'everyone',
  friendVerification: 'allow_any',
  whoCanInviteToGroup: 'everyone',
};

const choice = <Field extends keyof VornaPrivacy>(field: Field, value: unknown) =>
  CHOICES[field].find((known) => known === value) as VornaPrivacy[Field] | undefined;

/** Undefined for a record with a choice that is not known. */
export function readVornaPrivacy(
  record: Readonly<Record<string, unknown>>,
): VornaPrivacy | undefined {
  const whoCanMessage = choice('whoCanMessage', record.whoCanMessage);
  const whoCanAddFriend = choice('whoCanAddFriend', record.whoCanAddFriend);
  const whoCanInviteToGroup = choice('whoCanInviteToGroup', record.whoCanInviteToGroup);
  if (!whoCanMessage || !whoCanAddFriend || !whoCanInviteToGroup) return undefined;
  const friendVerification = choice('friendVerification', record.friendVerification) ?? 'allow_any';
  return { whoCanMessage, whoCanAddFriend, friendVerification, whoCanInviteToGroup };
}

/** The record in a stored or published text; null for one that can't be trusted. */
export function parseVornaPrivacyJson(text: string): VornaPrivacy | null {
  try {
    const record: unknown = JSON.parse(text);
    const isKnown =
      typeof record === 'object' && record !== null && 'v' in record && record.v === 1;
    return (isKnown && readVornaPrivacy(record as Record<string, unknown>)) || null;
  } catch {
    return null;
  }
}

const allows = (who: 'everyone' | 'friends' | 'off', isFriend: boolean) =>
  who === 'everyone' || (who === 'friends' && isFriend);

export const peerAllowsIncomingMessage = (peer: VornaPrivacy, isMutualFriend: boolean): boolean =>
  allows(peer.whoCanMessage, isMutualFriend);

/** Where a friend request starts. */
export type AddFriendEntry = 'scan' | 'group' | 'other';

export function peerAllowsFriendRequest(
  peer: VornaPrivacy,
  allowType: AllowType | undefined,
  entry: AddFriendEntry,
): boolean {
  if (allowType === TYPES.ALLOW_TYPE_DENY_ANY || peer.whoCanAddFriend === 'off') return false;
  return peer.whoCanAddFriend === 'everyone' || entry !== 'other';
}
