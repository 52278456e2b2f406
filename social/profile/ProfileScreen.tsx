import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import type { AuthUser } from '@/foundation/session/session.types';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';

const displayedName = (user?: AuthUser) => user?.name || user?.email || '—';

function idText(user?: AuthUser): string {
  const other = user?.email || user?.id;
  return user?.vornaId || (other ? `@${other}` : '');
}

/** The first page of the Me tab: who is signed in, and the way to the settings. */
export function ProfileScreen() {
  const t = useTexts();
  const { auth } = useAuth();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { top } = useAppSafeAreaInsets();
  const navigation = useNavigation();
  const name = displayedName(auth?.user);
  const id = idText(auth?.user);
  return (
    <View style={[common.page, { paddingTop: top }]}>
      <View style={styles.bar}>
        <Text role="heading" style={common.headerTitle}>
          {t('tabs.profile')}
        </Text>
      </View>
      <ScrollView contentContainerStyle={common.body} showsVerticalScrollIndicator={false}>
        <View style={[common.card, styles.card]}>
          <SystemImAvatar uri={auth?.user.profileImage} name={name} size={64} radius={20} />
          <View style={styles.texts}>
            <Text numberOfLines={1} style={common.titleMd}>
              {name}
            </Text>
            {id !== '' && (
              <Text selectable numberOfLines={1} style={common.subText}>
                {t('profile.vornaIdLabel', { id })}
              </Text>
            )}
          </View>
          <Tappable
            aria-label={t('myQrCode.title')}
            onPress={() => navigation.navigate('MyQRCode')}
            style={styles.code}
          >
            <Icon name="qr-code-outline" size={22} color={theme.v9.textSub} />
          </Tappable>
        </View>
        <ListGroup>
          <ListRow
            icon="settings-outline"
            title={t('profile.menu.settings')}
            chevron
            onPress={() => navigation.navigate('AllSettings')}
          />
        </ListGroup>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { height: 48, alignItems: 'center', justifyContent: 'center' },
  card: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1, gap: 4 },
  code: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
