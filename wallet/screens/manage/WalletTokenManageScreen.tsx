import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Switch, Text, View } from 'react-native';
import { tokenManageListQuery } from '@/foundation/api/wallet/balances';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { tokenKeyOf } from '@/foundation/api/wallet/tokens';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { RowWait } from '@/foundation/ui/RowWait';
import { SearchField } from '@/foundation/ui/SearchField';
import { tokenRowsOf } from '@/wallet/core/assets/tokenRows';
import { CardList } from '@/foundation/ui/lists/CardList';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { matchesToken } from '@/wallet/screens/tokens/matchesSearch';
import { symbolOf, TokenRow } from '@/wallet/screens/tokens/TokenRow';
import { useFreshTokens } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { mergeManageListItems } from './managedTokens';
import { useVisibility } from './useVisibility';

/** Which tokens the wallet shows. */
export function WalletTokenManageScreen() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const walletAddress = useActiveWallet()?.walletAddress ?? '';
  const { data: chains = [], isPending } = useQuery(walletChainsQuery());
  const chainIds = chains.map(({ chainId }) => chainId);
  const query = useQuery({
    ...tokenManageListQuery({ walletAddress, chainIds }),
    enabled: !isPending,
  });
  const { chosen, busyKeys, setVisible } = useVisibility(walletAddress);
  const [search, setSearch] = useState('');
  useFreshTokens();
  const { addedTokens = [], hiddenTokens = [] } = query.data ?? {};
  const items = mergeManageListItems(addedTokens, hiddenTokens);
  const hiddenKeys = new Set(items.filter((item) => !item.isVisible).map(tokenKeyOf));
  const rows = tokenRowsOf({ walletAddress, tokens: items }, chains);
  return (
    <ListPage title={t('wallet.tokenManageTitle')}>
      <CardList
        rows={rows.filter((row) => matchesToken(search, row))}
        keyOf={tokenKeyOf}
        renderRow={(row) => {
          const key = tokenKeyOf(row);
          const isVisible = chosen[key] ?? !hiddenKeys.has(key);
          const isSaving = busyKeys.includes(key);
          return (
            <TokenRow
              token={row}
              isDimmed={!isVisible}
              control={
                <View style={styles.control}>
                  {isSaving && <RowWait />}
                  <Switch
                    aria-label={symbolOf(row)}
                    disabled={isSaving}
                    value={isVisible}
                    onValueChange={(next) => void setVisible(row, next)}
                    trackColor={{ true: theme.v9.brand, false: theme.v9.textSub }}
                    thumbColor={theme.colors.textOnSolidPrimary}
                    // The browser's switch colours its thumb by itself when it is on.
                    {...{ activeThumbColor: theme.colors.textOnSolidPrimary }}
                  />
                </View>
              }
            />
          );
        }}
        header={
          <View style={styles.header}>
            <SearchField
              value={search}
              onChangeText={setSearch}
              placeholder={t('wallet.tokenManageSearchPlaceholder')}
            />
            <ListGroup>
              <ListRow
                icon="add-circle-outline"
                title={t('wallet.tokenManageCustomEntry')}
                chevron
                onPress={() => navigation.navigate('WalletImportCustomNetwork')}
              />
            </ListGroup>
            <Text style={common.sectionTitle}>{t('wallet.tokenManageAddedSection')}</Text>
          </View>
        }
        empty={
          <Loaded
            query={query}
            failed="assets.loadFailed"
            empty={
              <EmptyState
                icon="search-outline"
                title={t(search.trim() ? 'wallet.searchEmpty' : 'wallet.tokenManageEmpty')}
              />
            }
          />
        }
        onRefresh={() => query.refetch({ throwOnError: true })}
      />
    </ListPage>
  );
}

const styles = StyleSheet.create({
  header: { paddingHorizontal: 16, paddingBottom: 8, gap: 12 },
  control: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
