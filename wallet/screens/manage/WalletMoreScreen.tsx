import { useTexts } from '@/foundation/i18n/texts';
import { Page } from '@/foundation/ui/page/Page';
import { PageLinks, type PageLink } from '@/foundation/ui/page/PageLinks';

const LINKS = [
  ['WalletHiddenTokens', 'eye-off-outline', 'wallet.hiddenTokensEntry'],
  ['WalletImportCustomNetwork', 'add-circle-outline', 'wallet.importCustomNetworkTitle'],
  ['WalletTokenManage', 'options-outline', 'wallet.tokenManageEntry'],
] as const satisfies PageLink[];

/** The wallet's less common settings. */
export function WalletMoreScreen() {
  const t = useTexts();
  return (
    <Page title={t('wallet.moreTitle')}>
      <PageLinks links={LINKS} />
    </Page>
  );
}
