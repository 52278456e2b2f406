import { useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { AddWalletSheet } from './AddWalletSheet';

/** Shown in place of content that needs a wallet, with a button to add one. */
export function NoWalletState({ subtitle }: { subtitle?: string }) {
  const t = useTexts();
  const [isAdding, setAdding] = useState(false);
  return (
    <>
      <EmptyState
        drawing="wallet"
        title={t('wallet.emptyTitle')}
        subtitle={subtitle ?? t('wallet.unboundHint')}
        action={{ label: t('wallet.importWallet'), onPress: () => setAdding(true) }}
      />
      <AddWalletSheet visible={isAdding} onClose={() => setAdding(false)} />
    </>
  );
}
