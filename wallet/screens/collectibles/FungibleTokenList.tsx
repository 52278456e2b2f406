import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { tokenKeyOf } from '@/foundation/api/wallet/tokens';
import { useTexts } from '@/foundation/i18n/texts';
import { formatUsdCompact } from '@/wallet/core/assets/format';
import { useSelectedWalletChainId } from '@/wallet/core/assets/selectedWalletChainId';
import { refreshTokenRows } from '@/wallet/core/assets/tokenRows';
import { NoWalletState } from '@/wallet/screens/adding/NoWalletState';
import { CardList } from '@/foundation/ui/lists/CardList';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { TokenRow } from '@/wallet/screens/tokens/TokenRow';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';

export function FungibleTokenList() {
  const t = useTexts();
  const navigation = useNavigation();
  const client = useQueryClient();
  const walletAddress = useActiveWallet()?.walletAddress;
  const chainId = useSelectedWalletChainId();
  const query = useTokenRows(walletAddress, chainId);
  if (!walletAddress) return <NoWalletState />;
  return (
    <CardList
      rows={query.data ?? []}
      keyOf={tokenKeyOf}
      renderRow={(row) => (
        <TokenRow
          token={row}
          value={formatUsdCompact(row.valueUsd)}
          onPress={() => navigation.navigate('TokenDetail', row)}
        />
      )}
      empty={
        <Loaded
          query={query}
          failed="assets.loadFailed"
          empty={<EmptyState icon="wallet-outline" title={t('assets.emptyFungible')} />}
        />
      }
      onRefresh={() => refreshTokenRows(client, { walletAddress, chainId })}
    />
  );
}
