import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { FungibleTokenList } from './FungibleTokenList';
import { NftGridList } from './NftGridList';

/** The assets of the active wallet: its tokens and its NFTs. */
export function MyAssetsScreen() {
  const t = useTexts();
  const [tab, setTab] = useState<'fungible' | 'nft'>('nft');
  return (
    <ListPage title={t('assets.title')}>
      <View style={styles.tabs}>
        <PillTabs
          tabs={[
            { key: 'fungible', label: t('assets.tabFungible') },
            { key: 'nft', label: t('assets.tabNft') },
          ]}
          active={tab}
          onChange={setTab}
        />
      </View>
      {tab === 'fungible' ? <FungibleTokenList /> : <NftGridList />}
    </ListPage>
  );
}

const styles = StyleSheet.create({ tabs: { paddingHorizontal: 16, paddingBottom: 12 } });
