import { queryOptions } from '@tanstack/react-query';
import { withIMAction } from '@/foundation/chat/chatService';
import { uploadAvatar } from '@/foundation/api/uploads';
import { getAuthMe } from '@/foundation/api/authMe';
import { updateUserProfile, updateVornaId } from '@/foundation/api/userCentre';
import { mergeAuthUser } from '@/foundation/api/userRecord';
import { AppError } from '@/foundation/errors/appError';
import { currentAuthRef, isCurrentSession } from '@/foundation/session/currentAuthRef';
import type { AuthData, AuthUser } from '@/foundation/session/session.types';
import { sessionStore, setAuth } from '@/foundation/session/sessionStore';

function ownSession(): AuthData {
  const session = currentAuthRef.current;
  if (!session) throw new AppError('signedOut', 'session.expired');
  return session;
}

/** Lays a change over the record in hand, unless the session has ended or changed meanwhile. */
function changeOwnUser({ im }: AuthData, change: (user: AuthUser) => AuthUser): void {
  const { auth } = sessionStore.get();
  if (auth && isCurrentSession(im)) setAuth({ ...auth, user: change(auth.user) });
}

/** The servers may have changed it, such as the day from which the public id can change again. */
export const ownRecordQuery = queryOptions({
  queryKey: ['me'],
  queryFn: async () => {
    const session = ownSession();
    const user = await getAuthMe();
    changeOwnUser(session, (current) => mergeAuthUser(current, { ...user }));
    return user;
  },
});

export interface ProfilePatch {
  name: string;
  description: string;
  gender: 'male' | 'female' | null;
  region: string | null;
}

export async function saveProfile(patch: ProfilePatch): Promise<void> {
  const session = ownSession();
  const server = await updateUserProfile(patch);
  changeOwnUser(session, (user) => mergeAuthUser(user, { ...server }, { ...patch }));
  if (!patch.name) return;
  await withIMAction({
    actionName: 'update-my-profile-nick',
    run: (chat) => chat.updateMyProfile({ nick: patch.name }),
  });
}

export async function replaceAvatar(uri: string): Promise<void> {
  const session = ownSession();
  const { profileImage: avatar } = await uploadAvatar(uri);
  await withIMAction({
    actionName: 'update-my-profile-avatar',
    run: (chat) => chat.updateMyProfile({ avatar }),
  });
  changeOwnUser(session, (user) => ({ ...user, profileImage: avatar }));
}

export async function saveVornaId(vornaId: string): Promise<void> {
  const session = ownSession();
  const changed = await updateVornaId(vornaId);
  changeOwnUser(session, (user) => ({ ...user, ...changed }));
}
