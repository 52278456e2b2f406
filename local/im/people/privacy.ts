import { z } from 'zod';
import type { ProfileCustomField } from '@/platform/im/models/people';

const FIELD = 'Tag_Profile_Custom_Privacy';

const audience = z.enum(['everyone', 'friends', 'off']);
export type Audience = z.infer<typeof audience>;

const form = z.object({ v: z.literal(1), whoCanMessage: audience, whoCanInviteToGroup: audience });
export type Privacy = Omit<z.infer<typeof form>, 'v'>;

/** Reads the privacy settings in somebody's profile; missing or unreadable ones allow everyone. */
export function readPrivacy(fields: readonly ProfileCustomField[]): Privacy {
  const text = fields.find(({ key }) => key === FIELD)?.value ?? '';
  try {
    return form.parse(JSON.parse(text));
  } catch {
    return { whoCanMessage: 'everyone', whoCanInviteToGroup: 'everyone' };
  }
}

export const admits = (wanted: Audience, isFriend: boolean) =>
  wanted === 'everyone' || (wanted === 'friends' && isFriend);

/** Whether this is the greeting that new friends send once, whatever their privacy settings. */
export function isGreeting(cloudCustomData: string): boolean {
  try {
    const data: unknown = JSON.parse(cloudCustomData);
    return data instanceof Object && 'vornaFriendshipGreeting' in data;
  } catch {
    return false;
  }
}
