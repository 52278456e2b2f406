import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';

const listVisibility = z.catch(z.enum(['public', 'self']), 'public');
const privacy = z.object({
  followingListVisibility: listVisibility,
  followerListVisibility: listVisibility,
});
export type SocialPrivacy = z.infer<typeof privacy>;

export const fetchSocialPrivacy = (signal?: AbortSignal): Promise<SocialPrivacy> =>
  api.get('/api/social/me/privacy', { read: privacy, signal, failed: 'failure.request' });

export const updateSocialPrivacy = (changes: Partial<SocialPrivacy>): Promise<SocialPrivacy> =>
  api.put('/api/social/me/privacy', changes, { read: privacy, failed: 'discover.updateFailed' });
