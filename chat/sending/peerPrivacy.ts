import type { UserProfile } from '@/platform/im/models';

const PRIVACY_FIELD = 'Tag_Profile_Custom_Privacy';

export type WhoCanMessage = 'everyone' | 'friends' | 'off';

/** Whom a person lets write to them; who publishes nothing takes messages from everyone. */
export function readWhoCanMessage(profile: UserProfile | undefined): WhoCanMessage {
  const field = profile?.profileCustomField.find(({ key }) => key === PRIVACY_FIELD);
  try {
    const record: unknown = JSON.parse(field?.value ?? 'null');
    const choice =
      typeof record === 'object' && record !== null && 'whoCanMessage' in record
        ? record.whoCanMessage
        : undefined;
    return choice === 'friends' || choice === 'off' ? choice : 'everyone';
  } catch {
    return 'everyone';
  }
}

export function peerAllowsIncomingMessage(who: WhoCanMessage, isFriend: boolean): boolean {
  return who === 'everyone' || (who === 'friends' && isFriend);
}
