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
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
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
  const common = commonStylesFor(useAppTheme().theme);
  const navigation = useNavigation();
  const userID = auth?.im.userId;
  const name = displayedName(auth?.user);
  const id = idText(auth?.user);
  return (
    <ListGroup>
      <Tappable
        aria-label={name}
        feedback="highlight"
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
      <ListRow
        icon="qr-code-outline"
        title={t('profile.myQrCode')}
        chevron
        onPress={() => navigation.navigate('MyQRCode')}
      />
    </ListGroup>
  );
}

const styles = StyleSheet.create({
  who: { flexDirection: 'row', alignItems: 'center', gap: 14, padding: 16 },
  texts: { flex: 1, gap: 4 },
});
