import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { isMyNftEntryVisible } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { useAuth } from '@/foundation/session/AuthProvider';
import type { AuthUser } from '@/foundation/session/session.types';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { wholeNameStyle } from '@/foundation/ui/people/namesShown';
import { Icon } from '@/foundation/ui/Icon';
import { Page } from '@/foundation/ui/page/Page';
import { PageLinks, type PageLink } from '@/foundation/ui/page/PageLinks';
import { Tappable } from '@/foundation/ui/Tappable';
import { CheckinBanner } from '@/tasks/checkin/CheckinBanner';

const displayedName = (user?: AuthUser) => user?.name || user?.email || '—';

const idText = (user?: AuthUser) => user?.vornaId || (user?.id ? `@${user.id}` : '');

const ACTIVITY = [
  ['DiscoverProfile', 'albums-outline', 'profile.myPosts'],
  ['ReplayManage', 'play-circle-outline', 'profile.myReplays'],
  ['TaskCenter', 'ribbon-outline', 'profile.menu.taskCenter'],
  ['TaskInvite', 'gift-outline', 'taskCenter.matrix.invite'],
] as const satisfies PageLink[];

const ASSETS = [
  ['MyWallet', 'wallet-outline', 'profile.menu.myWallet'],
  ['MyAssets', 'images-outline', 'profile.menu.myNft'],
] as const satisfies PageLink[];

const SETTINGS = [
  ['AllSettings', 'settings-outline', 'profile.menu.settings'],
] as const satisfies PageLink[];

/** The first page of the tab "Me": the user's profile, and the way to their assets and settings. */
export function ProfileScreen() {
  const t = useTexts();
  const assets = ASSETS.filter(([route]) => route !== 'MyAssets' || isMyNftEntryVisible());
  return (
    <Page isRoot title={t('tabs.profile')}>
      <OwnCard />
      <CheckinBanner />
      <PageLinks links={ACTIVITY} />
      <PageLinks title="profile.menu.myAssets" links={assets} />
      <PageLinks links={SETTINGS} />
    </Page>
  );
}

function OwnCard() {
  const t = useTexts();
  const { auth } = useAuth();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const userID = auth?.im.userId;
  const name = displayedName(auth?.user);
  const id = idText(auth?.user);
  return (
    <View style={[common.card, styles.card]}>
      <Tappable
        aria-label={name}
        onPress={() => userID && onShowUserInfo({ userID, nick: name, addFriendEntry: 'other' })}
        style={styles.who}
      >
        <SystemImAvatar uri={auth?.user.profileImage} name={name} size={64} radius={20} />
        <View style={styles.texts}>
          <Text style={wholeNameStyle(name, common)}>{name}</Text>
          {id !== '' && (
            <Text numberOfLines={1} style={common.subText}>
              {t('profile.vornaIdLabel', { id })}
            </Text>
          )}
        </View>
      </Tappable>
      <Tappable
        aria-label={t('myQrCode.title')}
        onPress={() => navigation.navigate('MyQRCode')}
        style={styles.code}
      >
        <Icon name="qr-code-outline" size={22} color={theme.v9.textSub} />
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  who: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1, gap: 4 },
  // Aligned with the arrows of the rows below.
  code: {
    width: 44,
    height: 44,
    marginRight: -11,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
