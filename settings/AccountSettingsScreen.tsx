import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { toastExplained } from '@/foundation/ui/attempt';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { useAction } from '@/foundation/ui/useAction';
import { getActiveEvmWallet } from '@/wallet/core/activeWallet';
import { shortAddress } from '@/wallet/core/addressMismatch';
import { unsentPaymentsQuery } from '@/wallet/core/payments/unsentPayments';
import { deleteAccountAndSignOut } from './signOut';

const tellFailure = toastExplained(
  'settings.account.deleteFailedTitle',
  'settings.account.deleteFailed',
);

/** The account's e-mail address and wallet, and the way to delete it. */
export function AccountSettingsScreen() {
  const t = useTexts();
  const { auth, setAuth } = useAuth();
  const navigation = useNavigation();
  const common = commonStylesFor(useAppTheme().theme);
  const [isAsking, setAsking] = useState(false);
  const { data: amounts } = useQuery({ ...unsentPaymentsQuery, enabled: isAsking });
  const wallet = getActiveEvmWallet(auth?.user, auth?.selectedWalletAddress);

  const ending = useAction(
    async () => {
      if (auth) await deleteAccountAndSignOut(auth, setAuth);
      setAsking(false);
    },
    (error) => {
      tellFailure(error);
      setAsking(false);
    },
  );
  return (
    <Page title={t('settings.account.title')}>
      <ListGroup>
        <ListRow title={t('settings.account.email')} value={auth?.user.email?.trim() || '—'} />
        <ListRow
          title={t('settings.account.bindWallet')}
          value={
            wallet
              ? shortAddress(wallet.walletAddress, { head: 6, tail: 4 })
              : t('settings.account.notBound')
          }
          chevron
          onPress={() => navigation.navigate('MyWallet')}
        />
      </ListGroup>
      <ListGroup>
        <ListRow
          destructive
          title={t('settings.account.deleteAccount')}
          onPress={() => setAsking(true)}
        />
      </ListGroup>
      <Text style={common.cardHint}>{t('settings.account.deleteConfirmMessage')}</Text>
      <ThemedConfirmDialog
        visible={isAsking}
        danger
        loading={ending.isRunning}
        title={t('settings.account.deleteConfirmTitle')}
        message={[
          amounts && t('settings.account.deleteUnsentPayment', { amounts }),
          t('settings.account.deleteConfirmMessage'),
        ]
          .filter(Boolean)
          .join('\n\n')}
        cancelText={t('common.cancel')}
        confirmText={t('settings.account.deleteConfirmAction')}
        onCancel={() => setAsking(false)}
        onConfirm={() => void ending.run()}
      />
    </Page>
  );
}
