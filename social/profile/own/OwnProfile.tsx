import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import type { UserProfileTarget } from '@/foundation/people/profileLayer';
import { useAuth } from '@/foundation/session/AuthProvider';
import { forSameAccount } from '@/foundation/session/perAccount';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { Picture } from '@/platform/media/Picture';
import { pickFromAlbum } from '@/platform/media/pickers';
import { genderText, usePersonProfile } from '@/social/profile/personProfile';
import { PersonHead } from '@/social/profile/views/PersonHead';
import { EditProfileSheet } from './EditProfileSheet';
import { ownRecordQuery, replaceAvatar } from './ownRecord';
import { vornaIdCooldownDays } from './vornaId';
import { VornaIdEditor } from './VornaIdEditor';

/** Other people load the picture, so it is made smaller. */
const AVATAR_SIZE = { edge: 2048, quality: 0.9 };

async function pickAvatar(): Promise<string | undefined> {
  const pick = () => pickFromAlbum({ kinds: ['image'], most: 1, smaller: AVATAR_SIZE });
  try {
    const [picture] = await forSameAccount(pick);
    return picture?.uri;
  } catch (error) {
    console.warn('[profile] album not opened', error);
    return undefined;
  }
}

/** The user's own profile as others see it, with the ways to change it. */
export function OwnProfile({ target }: { target: UserProfileTarget }) {
  const t = useTexts();
  const person = usePersonProfile(target);
  const { nextModifyAvailableAt } = useAuth().auth?.user ?? {};
  const { isFetching } = useQuery(ownRecordQuery);
  const [openedAt] = useState(Date.now);
  const [isEditing, setEditing] = useState(false);
  const [isChangingId, setChangingId] = useState(false);
  const days = vornaIdCooldownDays(nextModifyAvailableAt, openedAt);
  const gender = genderText(person.gender);
  return (
    <>
      <PersonHead person={person} badge={<AvatarBadge />} canCopyName />
      <ListGroup>
        <ListRow
          title={t('userProfile.vornaId')}
          value={person.vornaId ?? '-'}
          onPress={() => void copyText(person.vornaId, t('common.copied'))}
        />
        <ListRow
          title={t('userProfile.editVornaId')}
          subtitle={
            days > 0
              ? t('userProfile.vornaIdNoPermissionDays', { days })
              : t('userProfile.vornaIdOncePerMonth')
          }
          chevron={days === 0}
          onPress={days > 0 || isFetching ? undefined : () => setChangingId(true)}
        />
        <ListRow title={t('userProfile.gender')} value={gender ? t(gender) : '-'} />
        <ListRow title={t('userProfile.region')} value={person.region ?? '-'} />
        <ListRow title={t('userProfile.signature')} subtitle={person.about ?? '-'} />
      </ListGroup>
      <Button
        block
        kind="tonal"
        icon="create-outline"
        label={t('userProfile.editProfile')}
        onPress={() => setEditing(true)}
      />
      <EditProfileSheet visible={isEditing} onClose={() => setEditing(false)} />
      <VornaIdEditor visible={isChangingId} onClose={() => setChangingId(false)} />
    </>
  );
}

function AvatarBadge() {
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  const [picked, setPicked] = useState<string>();
  const uploading = useAction(async (uri: string) => {
    await replaceAvatar(uri);
    return uri;
  }, 'userProfile.avatarUpdateFailed');
  const handleReplaceAvatar = async () => {
    const uri = await pickAvatar();
    if (!uri) return;
    setPicked(uri);
    // After a failure, the picture that everybody else sees is back.
    setPicked(await uploading.run(uri));
  };
  return (
    <Tappable
      aria-label={t('userProfile.replaceAvatar')}
      disabled={uploading.isRunning}
      onPress={() => void handleReplaceAvatar()}
      style={styles.touch}
    >
      {picked && (
        <Picture
          aria-hidden
          source={picked}
          contentFit="cover"
          cachePolicy="memory"
          style={styles.picked}
        />
      )}
      <View style={[styles.badge, { backgroundColor: v9.brand, borderColor: v9.bgCard }]}>
        {uploading.isRunning ? (
          <ActivityIndicator size="small" color={colors.textOnSolidPrimary} />
        ) : (
          <Icon name="camera-outline" size={15} color={colors.textOnSolidPrimary} />
        )}
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  // The whole picture can be tapped.
  touch: { position: 'absolute', inset: 0, alignItems: 'flex-end', justifyContent: 'flex-end' },
  picked: { position: 'absolute', inset: 0, borderRadius: 32 },
  badge: {
    width: 26,
    height: 26,
    borderRadius: 13,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
