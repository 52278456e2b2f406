import * as z from 'zod/mini';
import { apiError, ApiError } from '@/foundation/api/apiError';
import { api, firstExistingPath } from '@/foundation/api/client';
import { authUser } from '@/foundation/api/authMe';
import { flag, id, transformed, maybeText, withAliases, text } from '@/foundation/schemas/schemas';

function restoreUuidLike(userId: string): string {
  return /^[0-9a-f]{32}$/i.test(userId)
    ? userId.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5')
    : userId;
}

export async function getUserProfileById(userId: string) {
  const given = userId.trim();
  let failure: unknown = apiError(500, 'failure.userProfile');
  for (const form of new Set([given, restoreUuidLike(given)].filter(Boolean))) {
    const places = ['/api/auth/user/', '/user-api/auth/user/'].map(
      (base) => base + encodeURIComponent(form),
    );
    try {
      return await firstExistingPath(places, (path) =>
        api.get(path, { read: authUser, failed: 'failure.userProfile', tellsStatus: true }),
      );
    } catch (error) {
      if (!(error instanceof ApiError) || error.reason === 'timeout') throw error;
      failure = error;
    }
  }
  throw failure;
}

const foundUser = withAliases(
  { imUserId: ['userID', 'userId', 'id'] },
  z.object({
    imUserId: id,
    name: text,
    vornaId: maybeText,
    profileImage: maybeText,
    description: maybeText,
  }),
);
export type UserSearchResult = z.infer<typeof foundUser>;

const found = transformed(
  z.object({ found: flag, user: z.catch(z.nullable(foundUser), null) }),
  ({ found, user }) => (found ? user : null),
);

/** By public id, e-mail address or account number; undefined for nobody. */
export async function searchUserByKeyword(keyword: string): Promise<UserSearchResult | undefined> {
  const query = { keyword: keyword.trim() };
  if (!query.keyword) return undefined;
  const call = { query, read: found, failed: 'contacts.searchFailed' } as const;
  const user = await api.get('/user-api/auth/search', call).catch((error: unknown) => {
    // Words that can't be searched for count as no result.
    if (error instanceof ApiError && /^(refused|notFound)$/.test(error.reason)) return null;
    throw error;
  });
  return user ? { ...user, name: user.name.trim() || (user.vornaId ?? user.imUserId) } : undefined;
}
