import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { tokenKeyOf, type ChatPaymentToken } from '@/foundation/api/wallet/tokens';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SearchField } from '@/foundation/ui/SearchField';
import { formatTokenAmount } from '@/wallet/core/assets/format';
import { NoWalletState } from '@/wallet/screens/adding/NoWalletState';
import { CardList } from '@/foundation/ui/lists/CardList';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { matchesToken } from '@/wallet/screens/tokens/matchesSearch';
import { TokenRow } from '@/wallet/screens/tokens/TokenRow';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { paymentTokenOf } from './paymentToken';

/** Chooses the token for a payment, from all networks. */
export function PaymentTokenList({ onChoose }: { onChoose(token: ChatPaymentToken): void }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const address = useActiveWallet()?.walletAddress;
  const query = useTokenRows(address, null);
  const [search, setSearch] = useState('');
  const rows = query.data ?? [];
  if (!address) return <NoWalletState />;
  return (
    <>
      <View style={styles.above}>
        <Text style={common.subText}>{t('assets.chatTransferPickTokenHint')}</Text>
        <SearchField
          value={search}
          onChangeText={setSearch}
          placeholder={t('wallet.searchPlaceholder')}
        />
      </View>
      <CardList
        rows={rows.filter((row) => matchesToken(search, row))}
        keyOf={tokenKeyOf}
        renderRow={(row) => (
          <TokenRow
            token={row}
            about="network"
            value={formatTokenAmount(row.balance)}
            onPress={() => onChoose(paymentTokenOf(row, address))}
          />
        )}
        empty={
          <Loaded
            query={query}
            failed="assets.loadFailed"
            empty={
              <EmptyState
                icon="search-outline"
                title={t(rows.length > 0 ? 'wallet.searchEmpty' : 'assets.emptyFungible')}
              />
            }
          />
        }
      />
    </>
  );
}

const styles = StyleSheet.create({ above: { paddingHorizontal: 16, paddingBottom: 12, gap: 12 } });
