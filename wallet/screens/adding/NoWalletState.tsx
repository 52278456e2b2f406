import { useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { AddWalletSheet } from './AddWalletSheet';

/** Stands where something needs a wallet and there is none: with the way to add one. */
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
