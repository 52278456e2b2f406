import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { walletChainsQuery, type WalletChain } from '@/foundation/api/wallet/chains';
import { NATIVE_TOKEN } from '@/foundation/api/wallet/tokens';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { SearchField } from '@/foundation/ui/SearchField';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import {
  setSelectedWalletChainId,
  useSelectedWalletChainId,
} from '@/wallet/core/assets/selectedWalletChainId';
import { CardList } from '@/foundation/ui/lists/CardList';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { WalletTokenLogo } from '@/wallet/screens/tokens/WalletTokenLogo';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { networksFor, worthByNetwork, type NetworkTab } from './networkChoices';

interface Choice {
  /** Null for all of them. */
  chain: WalletChain | null;
}

const ALL: Choice = { chain: null };

/** Chooses the network that the wallet's pages show: one, or all of them. */
export function WalletNetworkPickerScreen() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const query = useQuery(walletChainsQuery());
  const wallet = useActiveWallet()?.walletAddress;
  const tokens = useTokenRows(wallet, null);
  const selected = useSelectedWalletChainId();
  const [tab, setTab] = useState<NetworkTab>('all');
  const [search, setSearch] = useState('');

  const found = networksFor(query.data ?? [], {
    tab,
    search,
    worth: worthByNetwork(tokens.data ?? []),
  });
  const networks = found.map((chain): Choice => ({ chain }));
  const rows = tab === 'all' && !query.isPending ? [ALL, ...networks] : networks;
  const nothing = (
    <Loaded<unknown>
      query={tab === 'available' && query.data ? tokens : query}
      failed="assets.loadFailed"
      empty={
        <EmptyState
          icon="globe-outline"
          title={t(search.trim() ? 'wallet.searchEmpty' : 'wallet.networkPickerEmpty')}
        />
      }
    />
  );
  const refresh = async () => {
    await query.refetch({ throwOnError: true });
    // Money that has just come makes its network an available one.
    if (wallet) await tokens.refetch({ throwOnError: true });
  };
  const choose = (chainId: string | null) => {
    setSelectedWalletChainId(chainId);
    navigation.goBack();
  };
  return (
    <ListPage
      title={t('wallet.networkPickerTitle')}
      right={
        <Tappable
          onPress={() => navigation.navigate('WalletImportCustomNetwork')}
          style={styles.add}
        >
          <Text {...SNUG_TEXT} style={common.linkText}>
            {t('wallet.networkPickerAddNetwork')}
          </Text>
        </Tappable>
      }
    >
      <View style={styles.above}>
        <SearchField
          value={search}
          onChangeText={setSearch}
          placeholder={t('wallet.networkPickerSearch')}
        />
        <PillTabs
          tabs={[
            { key: 'all', label: t('wallet.networkPickerAll') },
            { key: 'available', label: t('wallet.networkPickerAvailable') },
            { key: 'testnet', label: t('wallet.networkPickerTestnet') },
          ]}
          active={tab}
          onChange={setTab}
        />
      </View>
      <CardList
        rows={rows}
        keyOf={({ chain }) => chain?.chainId ?? 'all'}
        renderRow={({ chain }) => {
          const chainId = chain?.chainId ?? null;
          return (
            <NetworkRow
              chain={chain}
              isSelected={chainId === selected}
              onPress={() => choose(chainId)}
            />
          );
        }}
        empty={nothing}
        footer={rows.length > 0 && query.isLoadingError ? nothing : null}
        onRefresh={refresh}
      />
    </ListPage>
  );
}

interface NetworkRowProps extends Choice {
  isSelected: boolean;
  onPress: () => void;
}

function NetworkRow({ chain, isSelected, onPress }: NetworkRowProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <Tappable
      role="radio"
      aria-checked={isSelected}
      feedback="highlight"
      onPress={onPress}
      style={[common.pictureRow, isSelected && { backgroundColor: theme.v9.pinRow }]}
    >
      {chain ? (
        <WalletTokenLogo
          isChain
          chainId={chain.chainId}
          tokenAddress={NATIVE_TOKEN}
          logoUrl={chain.logoUrl}
          symbol={chain.nativeSymbol || chain.chainName}
        />
      ) : (
        <View style={[styles.globe, { backgroundColor: theme.v9.iconTileBg }]}>
          <Icon name="globe-outline" size={20} color={theme.v9.brandDeep} />
        </View>
      )}
      <View style={common.pictureRowTexts}>
        <Text numberOfLines={1} style={common.rowTitleMedium}>
          {chain?.chainName ?? t('wallet.networkPickerAll')}
        </Text>
        {chain?.isTestnet && <Text style={common.subText}>{t('wallet.networkPickerTestnet')}</Text>}
      </View>
      <View style={styles.tick}>
        {isSelected && <Icon name="checkmark" size={20} color={theme.v9.brandDeep} />}
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  above: { paddingHorizontal: 16, paddingBottom: 12, gap: 12 },
  add: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 8 },
  globe: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
  tick: { width: 20 },
});
