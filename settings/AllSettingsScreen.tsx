import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { getAppVersionMeta, hasDeveloperPages } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { PageLinks, type PageLink } from '@/foundation/ui/page/PageLinks';
import { useAction } from '@/foundation/ui/useAction';
import { unsentPaymentsQuery } from '@/wallet/core/payments/unsentPayments';
import { signOut } from './signOut';

const LINKS = [
  ['GeneralSettings', 'options-outline', 'settings.general.title'],
  ['AccountSettings', 'person-outline', 'settings.account.title'],
  ['PrivacySettings', 'lock-closed-outline', 'privacy.title'],
  ['MessageNotification', 'notifications-outline', 'messageNotification.title'],
  ['HelpFeedback', 'help-circle-outline', 'appeal.header.helpFeedback'],
  ['StorageSettings', 'folder-outline', 'settings.storage.title'],
] as const satisfies PageLink[];

export function AllSettingsScreen() {
  const t = useTexts();
  const { auth, setAuth } = useAuth();
  const common = commonStylesFor(useAppTheme().theme);
  const navigation = useNavigation();
  const [isAsking, setAsking] = useState(false);
  const { data: amounts } = useQuery({ ...unsentPaymentsQuery, enabled: isAsking });
  const leaving = useAction(() => signOut(auth, setAuth), 'failure.request');
  return (
    <Page title={t('settings.allSettingsTitle')}>
      <PageLinks links={LINKS} />
      {hasDeveloperPages() && (
        <ListGroup>
          <ListRow title="Gallery" chevron onPress={() => navigation.navigate('Gallery')} />
        </ListGroup>
      )}
      <Button
        kind="dangerOutline"
        label={t('profile.menu.logout')}
        onPress={() => setAsking(true)}
        style={styles.leave}
      />
      <Text style={[common.subText, styles.version]}>
        {t('settings.currentVersion', { version: getAppVersionMeta().versionName })}
      </Text>
      <ThemedConfirmDialog
        visible={isAsking}
        danger
        loading={leaving.isRunning}
        title={t('profile.logout.title')}
        message={
          amounts ? t('profile.logout.unsentPayment', { amounts }) : t('profile.logout.message')
        }
        cancelText={t('common.cancel')}
        confirmText={t('profile.menu.logout')}
        onCancel={() => setAsking(false)}
        onConfirm={() => void leaving.run()}
      />
    </Page>
  );
}

const styles = StyleSheet.create({
  leave: { marginTop: 12 },
  version: { textAlign: 'center' },
});
