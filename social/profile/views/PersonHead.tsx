import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { shortId } from '@/foundation/people/shortId';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { wholeNameStyle } from '@/foundation/ui/people/namesShown';
import { Chevron } from '@/foundation/ui/Chevron';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { useIsMutualFriend, type PersonProfile } from '@/social/profile/personProfile';

interface PersonHeadProps {
  person: PersonProfile;
  /** Leads on to more about them. */
  onPress?(): void;
  /** Over the picture, such as a way to change it. */
  badge?: ReactNode;
  canCopyName?: boolean;
  /** At the right end, such as a button for more. */
  end?: ReactNode;
}

/** The person's picture, name and id. */
export function PersonHead({ person, onPress, badge, canCopyName, end }: PersonHeadProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { userID, name, avatar, vornaId, isLoading } = person;
  const isFriend = useIsMutualFriend(person);
  // The account number shows only once it is clear that there is no Vorna ID.
  const id = vornaId ?? (isLoading ? '' : shortId(userID));
  const content = (
    <>
      <View>
        <SystemImAvatar userId={userID} uri={avatar} name={name} size={64} />
        {badge}
      </View>
      <View style={styles.texts}>
        <View style={styles.name}>
          <Text role="heading" style={[wholeNameStyle(name, common), styles.words]}>
            {name}
          </Text>
          {canCopyName && (
            <Tappable
              aria-label={t('userProfile.copyName')}
              onPress={() => void copyText(name, t('common.copied'))}
              style={styles.copy}
            >
              <Icon name="copy-outline" size={18} color={theme.v9.textSub} />
            </Tappable>
          )}
        </View>
        <View style={styles.facts}>
          {!!id && (
            <Text selectable={!onPress} numberOfLines={1} style={[common.subText, styles.id]}>
              @{id}
            </Text>
          )}
          {isFriend && (
            <Text style={[common.subText, styles.whole]}>
              {id ? ' · ' : ''}
              {t('chatMore.friendTag')}
            </Text>
          )}
        </View>
      </View>
      {end}
      {onPress && <Chevron />}
    </>
  );
  return onPress ? (
    <Tappable aria-label={name} onPress={onPress} style={styles.row}>
      {content}
    </Tappable>
  ) : (
    <View style={styles.row}>{content}</View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingVertical: 4 },
  texts: { flex: 1, gap: 2 },
  name: { flexDirection: 'row', alignItems: 'center' },
  // Its reach must not move the lines apart.
  copy: {
    width: 44,
    height: 44,
    marginVertical: -10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // A word longer than the line is broken, as the button has to stay in sight.
  words: { flexShrink: 1, minWidth: 0 },
  facts: { flexDirection: 'row' },
  id: { flexShrink: 1 },
  whole: { flexShrink: 0 },
});
