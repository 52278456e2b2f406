import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { authUser } from '@/foundation/api/authMe';

export const updateUserProfile = (patch: object) =>
  api.put('/api/user/profile', patch, { read: authUser, failed: 'failure.updateProfile' });

export const deleteAccount = () =>
  api.post(
    '/api/user/account/delete',
    { confirm: true },
    {
      read: z.object({ deleted: z.literal(true) }),
      failed: 'failure.deleteAccount',
      failedBy: { 401: 'failure.signedOut', 503: 'failure.deleteAccountUnavailable' },
      incomplete: 'failure.deleteAccountUnconfirmed',
      namesAddress: true,
    },
  );
