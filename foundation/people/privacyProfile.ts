import type { IMChat } from '@/platform/im/client/chat.types';
import { TYPES, type AllowType } from '@/platform/im/constants';
import type { UserProfile } from '@/platform/im/models/people';
import { errorReason } from '@/foundation/errors/errorReason';
import { parseVornaPrivacyJson, type VornaPrivacy } from './privacy';

const VORNA_PRIVACY_PROFILE_KEY = 'Tag_Profile_Custom_Privacy';

function mapAddFriendToAllowType(
  who: VornaPrivacy['whoCanAddFriend'],
  verification: VornaPrivacy['friendVerification'],
): AllowType {
  if (who === 'off') return TYPES.ALLOW_TYPE_DENY_ANY;
  return verification === 'need_confirm'
    ? TYPES.ALLOW_TYPE_NEED_CONFIRM
    : TYPES.ALLOW_TYPE_ALLOW_ANY;
}

/**
 * Publishes the record. "friendRulesOnly" says that the service took only who may ask for friendship:
 * who may write and invite stands as it was, and the user has to know.
 */
export async function applyVornaPrivacyToIM(
  chat: IMChat,
  privacy: VornaPrivacy,
): Promise<'all' | 'friendRulesOnly'> {
  const { whoCanMessage, whoCanAddFriend, friendVerification, whoCanInviteToGroup } = privacy;
  const allowType = mapAddFriendToAllowType(whoCanAddFriend, friendVerification);
  const value = JSON.stringify({ v: 1, whoCanMessage, whoCanAddFriend, whoCanInviteToGroup });
  const profileCustomField = [{ key: VORNA_PRIVACY_PROFILE_KEY, value }];
  try {
    await chat.updateMyProfile({ allowType, profileCustomField });
    return 'all';
  } catch (error) {
    // Offline, the second try would fail, too.
    if (errorReason(error) === 'offline') throw error;
    console.warn('[privacy] published without its own field', error);
    await chat.updateMyProfile({ allowType });
    return 'friendRulesOnly';
  }
}

type PublishedProfile = Pick<UserProfile, 'allowType' | 'profileCustomField'>;

export function parseVornaPrivacyFromProfileUser(
  profile: Pick<UserProfile, 'profileCustomField'> | undefined,
): VornaPrivacy | null {
  const field = profile?.profileCustomField.find(({ key }) => key === VORNA_PRIVACY_PROFILE_KEY);
  return field?.value ? parseVornaPrivacyJson(field.value) : null;
}

/** The record that a profile stands for: its own field, and the service's rule for friend requests. */
export function mergePrivacyFromProfileUser(
  base: VornaPrivacy,
  profile: PublishedProfile | undefined,
): VornaPrivacy {
  // The field does not say whether requests need an answer; while nobody may ask, only this device knows.
  const { friendVerification } = base;
  const published = { ...(parseVornaPrivacyFromProfileUser(profile) ?? base), friendVerification };
  switch (profile?.allowType) {
    case TYPES.ALLOW_TYPE_NEED_CONFIRM:
      return { ...published, whoCanAddFriend: 'everyone', friendVerification: 'need_confirm' };
    case TYPES.ALLOW_TYPE_ALLOW_ANY:
      return { ...published, whoCanAddFriend: 'everyone', friendVerification: 'allow_any' };
    case TYPES.ALLOW_TYPE_DENY_ANY:
      return { ...published, whoCanAddFriend: 'off' };
    default:
      return published;
  }
}
