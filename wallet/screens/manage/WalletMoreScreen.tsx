import { useNavigation } from '@react-navigation/native';
import { useTexts } from '@/foundation/i18n/texts';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/Page';

const PAGES = [
  ['WalletHiddenTokens', 'eye-off-outline', 'wallet.hiddenTokensEntry'],
  ['WalletImportCustomNetwork', 'add-circle-outline', 'wallet.importCustomNetworkTitle'],
  ['WalletTokenManage', 'options-outline', 'wallet.tokenManageEntry'],
] as const;

/** What is seldom needed of the wallet. */
export function WalletMoreScreen() {
  const t = useTexts();
  const navigation = useNavigation();
  return (
    <Page title={t('wallet.moreTitle')}>
      <ListGroup>
        {PAGES.map(([route, icon, label]) => (
          <ListRow
            key={route}
            icon={icon}
            title={t(label)}
            chevron
            onPress={() => navigation.navigate(route)}
          />
        ))}
      </ListGroup>
    </Page>
  );
}
