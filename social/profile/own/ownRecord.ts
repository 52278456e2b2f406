import { queryOptions } from '@tanstack/react-query';
import { withIMChange } from '@/foundation/chat/chatClient';
import { uploadAvatar } from '@/foundation/api/uploads';
import { getAuthMe } from '@/foundation/api/authMe';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { updateUserProfile } from '@/foundation/api/account/ownAccount';
import { updateVornaId } from '@/foundation/api/account/vornaId';
import { TimeoutError, withTimeout } from '@/foundation/flow/withTimeout';
import { mergeAuthUser } from '@/foundation/api/userRecord';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { beginOwnUserUpdate, readOwnUser } from '@/foundation/session/ownUser';
import { sessionStore } from '@/foundation/session/sessionStore';

/**
 * Reads the user's record again: the servers may have changed it, such as the day from which the Vorna ID can
 * change.
 */
export const ownRecordQuery = queryOptions({
  queryKey: ['me'],
  queryFn: readOwnUser,
});

export interface ProfilePatch {
  name: string;
  description: string;
  gender: 'male' | 'female' | null;
  region: string | null;
}

const NOT_SAVED = 'userProfile.notSaved';

/** The chats learn of a change as soon as their line is back; the form stays open no longer than this. */
const CHATS_PATIENCE_MS = 20_000;
const tellChats = (profile: { nick: string } | { avatar: string }) =>
  withTimeout(
    withIMChange((chat) => chat.updateMyProfile(profile)),
    CHATS_PATIENCE_MS,
  ).catch((error: unknown) => {
    if (!(error instanceof TimeoutError)) throw error;
  });

async function sendProfile(patch: ProfilePatch): Promise<void> {
  const changeOwnUser = beginOwnUserUpdate();
  const save = () => updateUserProfile(patch);
  // Saving twice has the same result.
  const server = await confirmedChange(save, save);
  changeOwnUser((user) => {
    // The answer may be older than a picture, a wallet or a Vorna ID that was saved meanwhile.
    const { profileImage, wallets, vornaId, modifyCount, nextModifyAvailableAt } = user;
    const own = { profileImage, wallets, vornaId, modifyCount, nextModifyAvailableAt };
    return mergeAuthUser(user, { ...server, ...own }, { ...patch });
  });
  if (!patch.name) return;
  await tellChats({ nick: patch.name });
}

export const saveProfile = (patch: ProfilePatch): Promise<void> =>
  beforeSignOut(() => sendProfile(patch), NOT_SAVED);

async function sendAvatar(uri: string): Promise<void> {
  const changeOwnUser = beginOwnUserUpdate();
  const before = sessionStore.get().auth?.user.profileImage;
  const { profileImage: avatar } = await confirmedChange(
    () => uploadAvatar(uri),
    async () => {
      const { profileImage } = await getAuthMe();
      return profileImage && profileImage !== before ? { profileImage } : undefined;
    },
  );
  changeOwnUser((user) => ({ ...user, profileImage: avatar }));
  await tellChats({ avatar });
}

export const replaceAvatar = (uri: string): Promise<void> =>
  beforeSignOut(() => sendAvatar(uri), NOT_SAVED);

export async function saveVornaId(vornaId: string): Promise<void> {
  const changeOwnUser = beginOwnUserUpdate();
  const changed = await confirmedChange(
    () => updateVornaId(vornaId),
    async () => {
      const { vornaId: current, modifyCount, nextModifyAvailableAt } = await getAuthMe();
      return current?.toLowerCase() === vornaId
        ? { vornaId, modifyCount, nextModifyAvailableAt }
        : undefined;
    },
  );
  changeOwnUser((user) => ({ ...user, ...changed }));
}
